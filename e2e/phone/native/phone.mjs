/**
 * Replaces the native side of the app, so that its Android bundle runs in any JavaScript engine. Reports calls that the
 * real native modules would refuse, and errors that would end the app.
 */
import { tick } from "./clock.mjs";
import "./expo.mjs";
import { receiveResponse, runGuarded } from "./link.mjs";
import { ACTIONS } from "./user.mjs";

/** The process that runs the engine calls these (see phone.ts and engine.cpp). */
globalThis.phone = {
  tick,
  /** Gets the duration of each task in milliseconds. Replace it to measure the app's work. */
  worked() {},
  receive(line) {
    const message = JSON.parse(line);
    if (message.do) runGuarded(message.do, () => ACTIONS[message.do](message));
    else receiveResponse(message);
  },
};
