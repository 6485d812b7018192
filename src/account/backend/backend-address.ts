/** The address as it is kept: without blanks around it and slashes at its end. None when it is no full address. */
export function backendAddressOf(text: string): string | undefined {
  const address = text.trim().replace(/\/+$/, "");
  return /^https?:\/\/\S+$/.test(address) ? address : undefined;
}
