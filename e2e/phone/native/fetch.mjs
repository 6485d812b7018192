/*
 * Carries the app's fetch calls to the test and feeds the replies back in the order that Expo's
 * fetch expects. `NativeRequest.start` sends the request, and `receive` handles each part of the
 * reply. It fills the paired `NativeResponse`, which either collects the body or passes it on as
 * events once streaming has begun.
 */
import { bytesOf, joined, textOf } from "./bytes.mjs";
import { kindOf, reportOnce, requestFromTest } from "./link.mjs";
import { SharedObject } from "./shared-object.mjs";

/** Works as Expo's native response: status and headers come first, then the body in pieces once the app reads it. */
export class NativeResponse extends SharedObject {
  bodyUsed = false;
  _rawHeaders = [];
  status = -1;
  statusText = "";
  url = "";
  redirected = false;
  __chunks = [];
  __isStreaming = false;
  /**
   * The promise's callback runs at once, so `__finish` is there before any part can arrive.
   */
  __end = new Promise((resolve) => (this.__finish = resolve));

  async startStreaming() {
    // A body that has fully arrived is returned in one piece. Otherwise the collected chunks go
    // out as events, and null tells the caller that the rest will follow in the same way.
    if (this.__isDone && !this.__error) return joined(this.__chunks);
    this.__isStreaming = true;
    for (const chunk of this.__chunks.splice(0)) this.emit("didReceiveResponseData", chunk);
    return null;
  }
  async cancelStreaming() {}
  async arrayBuffer() {
    return (await wholeBody(this)).buffer;
  }
  async text() {
    return textOf(await wholeBody(this));
  }
}

async function wholeBody(response) {
  // Waits for the last part, so a failure halfway through the body throws instead of giving a
  // shortened result.
  await response.__end;
  if (response.__error) throw new Error(response.__error);
  return joined(response.__chunks);
}

export class NativeRequest extends SharedObject {
  constructor(response) {
    super();
    this.response = response;
  }
  start(url, { method, headers, credentials, redirect }, body) {
    for (const [name, value] of Object.entries({ method, headers, credentials, redirect })) {
      if (value === undefined) reportOnce("fault", `NativeRequest.start without ${name}`);
    }
    if (body && !ArrayBuffer.isView(body)) {
      reportOnce("fault", `NativeRequest.start: the body must be bytes, not ${kindOf(body)}`);
    }
    const request = { what: "fetch", url, method, headers: Object.fromEntries(headers), body: body && textOf(body) };
    return new Promise((resolve, reject) => {
      this.number = requestFromTest(request, (part) => this.receive(part, resolve, reject));
    });
  }
  receive({ status, statusText, headers, url, data, error, isLast }, resolve, reject) {
    const { response } = this;
    // The part with the status settles `start`, so the app has the headers while the body is still
    // on its way.
    if (status) {
      Object.assign(response, { status, statusText, url, _rawHeaders: headers });
      resolve();
    }
    if (data && response.__isStreaming) response.emit("didReceiveResponseData", bytesOf(data));
    else if (data) response.__chunks.push(bytesOf(data));
    if (error) {
      response.__error = error;
      // Has no effect if the status has already resolved the promise. A later failure reaches the
      // app through the event below.
      reject(Object.assign(new Error(error), { code: "ERR_UNEXPECTED" }));
      response.emit("didFailWithError", error);
    }
    if (!isLast) return;
    response.__isDone = true;
    response.__finish();
    if (!error) response.emit("didComplete");
    // Comes after success and failure alike, once no more parts are expected.
    response.emit("readyForJSFinalization");
  }
  cancel() {
    requestFromTest({ what: "abort", request: this.number }, () => {});
    this.response.emit("didFailWithError", "The request has been canceled by a caller");
  }
}
