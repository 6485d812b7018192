import type { TagAttributes } from "@/markdown/parser/tag-attributes";

import type { VideoConsent } from "./message-part";

const DEFAULT_DURATION = 5;
const DEFAULT_ASPECT_RATIO = "16:9";

function listOf(value = ""): string[] {
  return value
    .split(",")
    .map((entry) => entry.trim())
    .filter(Boolean);
}

const orFallback = <T>(list: T[], fallback: T) => (list.length > 0 ? list : [fallback]);

/**
 * Reads a proposed video. Without an id the user could not reply, so it returns undefined. In a streaming answer the
 * time is taken from the device: if its clock differs from the server's, the proposal might look expired at once.
 */
export function readVideoConsent(attributes: TagAttributes, isStreaming = false): VideoConsent | undefined {
  const ircid = attributes.get("ircid");
  if (!ircid) return undefined;

  const wholeNumber = (name: string, fallback: number) => {
    const value = parseInt(attributes.get(name) ?? "", 10);
    return Number.isNaN(value) ? fallback : value;
  };
  const defaultDuration = wholeNumber("defaultduration", DEFAULT_DURATION);
  const defaultAspectRatio = attributes.get("defaultaspectratio") || DEFAULT_ASPECT_RATIO;
  const durations = listOf(attributes.get("alloweddurations")).map(Number).filter(Number.isFinite);
  return {
    ircid,
    prompt: attributes.get("prompt") ?? "",
    defaultDuration,
    durations: orFallback(
      durations.sort((a, b) => a - b),
      defaultDuration,
    ),
    defaultAspectRatio,
    aspectRatios: orFallback(listOf(attributes.get("supportedaspectratios")), defaultAspectRatio),
    supportsAudio: attributes.get("supportsaudio") === "true",
    creditCostWithAudio: wholeNumber("creditcostwithaudio", 0),
    creditCostWithoutAudio: wholeNumber("creditcostwithoutaudio", 0),
    timeout: wholeNumber("timeout", 0),
    timestamp: isStreaming ? Date.now() : wholeNumber("timestamp", Date.now()),
  };
}
