import { numberFormat } from "./formats";
import { interfaceLanguage } from "./i18n";

const formatWith = (value: number, options?: Intl.NumberFormatOptions) =>
  numberFormat(interfaceLanguage(), options).format(value);

/** "1,024.5" */
export const formatNumber = (value: number) => formatWith(value, { maximumFractionDigits: 2 });

/** "8.5K" in English. Other languages get the whole number, since their short forms aren't short ("2,5 tis."). */
export const formatShortNumber = (value: number) =>
  formatWith(value, { notation: interfaceLanguage() === "en" ? "compact" : "standard", maximumFractionDigits: 1 });

/** "24%", in German "24 %" and in Turkish "%24". */
export const formatPercent = (percent: number) => formatWith(percent / 100, { style: "percent" });

/** "5s", in German "5 Sek." and in Japanese "5 秒". */
export const formatDuration = (seconds: number) =>
  formatWith(seconds, {
    style: "unit",
    unit: "second",
    unitDisplay: interfaceLanguage() === "en" ? "narrow" : "short",
  });
