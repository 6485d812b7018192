/** The typed address without spaces around it and slashes at its end; undefined unless it is a full web address. */
export function backendAddressOf(text: string): string | undefined {
  const address = text.trim().replace(/\/+$/, "");
  return /^https?:\/\/\S+$/.test(address) ? address : undefined;
}
