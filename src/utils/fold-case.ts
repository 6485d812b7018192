/** For searches: "IMAGE", "image" and, typed on a Turkish keyboard, "İmage" and "ımage" all become "image". */
export const foldCase = (text: string): string => text.toLowerCase().replace(/ı|i\u0307/g, "i");
