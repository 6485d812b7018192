// Runs JavaScript files on a computer in Hermes, the engine of React Native on phones. They exchange messages with
// phone.ts by lines on stdin and stdout. The setting PHONE_ENGINE names the program that this file is built into.
//
// SRC holds Hermes' sources at the commit that its package hermes-compiler was made from, so that both know the same
// bytecode. OUT is their CMake build with HERMES_ENABLE_INTL=ON, target `hermes`:
//
//   g++ -std=c++17 -O2 -I$SRC/API -I$SRC/API/jsi -I$SRC/public engine.cpp -o engine \
//       $OUT/lib/libhermesvm_a.a $OUT/jsi/libjsi.a $(find $OUT -name libboost_context.a) \
//       -static-libstdc++ -static-libgcc $ICU/libicui18n.a $ICU/libicuuc.a $ICU/libicudata.a -lpthread -ldl
#include <hermes/hermes.h>
#include <jsi/jsi.h>
#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <iostream>
#include <sstream>

using namespace facebook;

static double now() {
  auto time = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration<double, std::milli>(time).count();
}

static void report(const char *where, const std::exception &error) {
  std::cerr << where << ": " << error.what() << std::endl;
  if (auto *js = dynamic_cast<const jsi::JSError *>(&error)) std::cerr << js->getStack() << std::endl;
}

int main(int count, char **files) {
  auto config = ::hermes::vm::RuntimeConfig::Builder()
                    .withGCConfig(::hermes::vm::GCConfig::Builder().withMaxHeapSize(3072u << 20).build())
                    .withMicrotaskQueue(true)
                    .build();
  auto runtime = facebook::hermes::makeHermesRuntime(config);
  jsi::Runtime &rt = *runtime;

  jsi::Object link(rt);
  link.setProperty(rt, "send", jsi::Function::createFromHostFunction(rt, jsi::PropNameID::forAscii(rt, "send"), 1,
      [](jsi::Runtime &rt, const jsi::Value &, const jsi::Value *args, size_t) {
        std::cout << args[0].asString(rt).utf8(rt) << std::endl;
        return jsi::Value::undefined();
      }));
  link.setProperty(rt, "now", jsi::Function::createFromHostFunction(rt, jsi::PropNameID::forAscii(rt, "now"), 0,
      [](jsi::Runtime &, const jsi::Value &, const jsi::Value *, size_t) { return jsi::Value(now()); }));
  rt.global().setProperty(rt, "phoneLink", link);

  for (int i = 1; i < count; i++) {
    std::ifstream file(files[i], std::ios::binary);
    std::stringstream text;
    text << file.rdbuf();
    double start = now();
    try {
      rt.evaluateJavaScript(std::make_shared<jsi::StringBuffer>(text.str()), files[i]);
      rt.drainMicrotasks();
    } catch (const std::exception &error) {
      report(files[i], error);
    }
    std::cerr << files[i] << ": " << now() - start << " ms" << std::endl;
  }

  std::string pending;
  while (true) {
    double wait = 1000;
    try {
      auto phone = rt.global().getPropertyAsObject(rt, "phone");
      double start = now();
      wait = phone.getPropertyAsFunction(rt, "tick").callWithThis(rt, phone).asNumber();
      rt.drainMicrotasks();
      if (wait == 0) phone.getPropertyAsFunction(rt, "worked").callWithThis(rt, phone, jsi::Value(now() - start));
    } catch (const std::exception &error) {
      report("tick", error);
    }
    pollfd input = {STDIN_FILENO, POLLIN, 0};
    if (poll(&input, 1, static_cast<int>(wait < 1 ? (wait > 0 ? 1 : 0) : wait)) <= 0) continue;
    char buffer[65536];
    ssize_t size = read(STDIN_FILENO, buffer, sizeof buffer);
    if (size <= 0) return 0;
    pending.append(buffer, size);
    for (size_t end; (end = pending.find('\n')) != std::string::npos; pending.erase(0, end + 1)) {
      try {
        auto phone = rt.global().getPropertyAsObject(rt, "phone");
        phone.getPropertyAsFunction(rt, "receive").callWithThis(rt, phone, jsi::String::createFromUtf8(rt, pending.substr(0, end)));
        rt.drainMicrotasks();
      } catch (const std::exception &error) {
        report("receive", error);
      }
    }
  }
}
