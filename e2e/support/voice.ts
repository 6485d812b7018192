import type { Page } from "playwright-core";

type Hear = (transcript: string, isFinal: boolean) => void;
type RecognisingWindow = { hear?: Hear };

/** Replaces the browser's speech recognition by one that `say` can talk to. */
export function installRecogniser() {
  class Recogniser extends EventTarget {
    start() {
      const hear: Hear = (transcript, isFinal) => {
        const results = [Object.assign([{ transcript }], { isFinal })];
        this.dispatchEvent(Object.assign(new Event("result"), { results, resultIndex: 0 }));
      };
      Object.assign(window, { hear });
      setTimeout(() => this.dispatchEvent(new Event("start")));
    }
    stop() {
      Object.assign(window, { hear: undefined });
      setTimeout(() => this.dispatchEvent(new Event("end")));
    }
    abort() {
      this.stop();
    }
  }
  Object.assign(window, { SpeechRecognition: Recogniser, webkitSpeechRecognition: Recogniser });
}

/** Makes the recogniser hear this text, once it listens. */
export async function say(page: Page, transcript: string, isFinal: boolean): Promise<void> {
  await page.waitForFunction(() => (window as RecognisingWindow).hear);
  await page.evaluate(([text, final]) => (window as RecognisingWindow).hear?.(text, final), [
    transcript,
    isFinal,
  ] as const);
}
