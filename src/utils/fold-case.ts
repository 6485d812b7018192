/** For searches, where "IMAGE", "image" and what a Turkish keyboard makes of them, "İmage" and "ımage", are the same. */
export const foldCase = (text: string): string => text.toLowerCase().replace(/ı|i\u0307/g, "i");
