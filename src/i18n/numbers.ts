import { interfaceLanguage } from "./i18n";

const write = (value: number, options?: Intl.NumberFormatOptions) =>
  new Intl.NumberFormat(interfaceLanguage(), options).format(value);

/** "1,024.5" */
export const formatNumber = (value: number) => write(value, { maximumFractionDigits: 2 });

/**
 * "8.5K" in English. In other languages written out: their short forms are long ("2,5 tis.") or begin late ("1.2万").
 */
export const formatShortNumber = (value: number) =>
  write(value, { notation: interfaceLanguage() === "en" ? "compact" : "standard", maximumFractionDigits: 1 });

/** "24%", in German "24 %" and in Turkish "%24". */
export const formatPercent = (percent: number) => write(percent / 100, { style: "percent" });

/** "5s", in German "5 Sek." and in Japanese "5 秒". */
export const formatDuration = (seconds: number) =>
  write(seconds, { style: "unit", unit: "second", unitDisplay: interfaceLanguage() === "en" ? "narrow" : "short" });
