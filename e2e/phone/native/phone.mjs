/**
 * Plays the native side of the app for its Android bundle, in any JavaScript engine. A call that the real module would
 * refuse is told as a fault, and so is an error that would end the app.
 */
import { tick } from "./clock.mjs";
import "./expo.mjs";
import { attempt, receiveAnswer } from "./link.mjs";
import { ACTIONS } from "./user.mjs";

/** Whoever embeds the engine calls these for as long as the app runs. */
globalThis.phone = {
  tick,
  /** Told how long each task took. */
  worked() {},
  receive(line) {
    const message = JSON.parse(line);
    if (message.do) attempt(message.do, () => ACTIONS[message.do](message));
    else receiveAnswer(message);
  },
};
