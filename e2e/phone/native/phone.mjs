/**
 * Replaces the native side of the app, so that its Android bundle runs in any JavaScript engine. Reports calls that the
 * real native modules would refuse, and errors that would end the app.
 */
import { addTimer, tick } from "./clock.mjs";
import "./expo.mjs";
import { receiveResponse, runGuarded, takeNativeTime } from "./link.mjs";
import { ACTIONS } from "./user.mjs";

/** The process that runs the engine calls these (see phone.ts and engine.cpp). */
globalThis.phone = {
  tick() {
    takeNativeTime();
    return tick();
  },
  /** Gets the duration of each task in ms. */
  worked: (duration) => void globalThis.phone.steps.push(duration - takeNativeTime()),
  /** How long the app has worked in each task, in ms. */
  steps: [],
  receive(line) {
    const message = JSON.parse(line);
    if (message.do) runGuarded(message.do, () => ACTIONS[message.do](message));
    // As a task of its own, so that what the app does with it is measured.
    else addTimer(() => receiveResponse(message));
  },
};
