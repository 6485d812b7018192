// Runs before the app's bundle and counts the modules that the bundle defines, and those of them that run.
(() => {
  const modules = { defined: 0, run: 0, startedAt: globalThis.phoneLink.now() };
  globalThis.countedModules = modules;

  let define;
  function counted(factory, ...rest) {
    modules.defined += 1;
    define(
      function (...given) {
        modules.run += 1;
        return factory.apply(this, given);
      },
      ...rest,
    );
  }
  Object.defineProperty(globalThis, "__d", {
    get: () => define && counted,
    set: (next) => {
      define = next;
    },
  });
})();
