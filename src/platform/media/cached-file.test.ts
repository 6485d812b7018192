import { downloadToCache } from "./cached-file";

/** What lies in the cache, by its path. */
const mockFiles = new Map<string, string>();

jest.mock("expo-file-system", () => {
  class Place {
    uri: string;
    constructor(...pieces: (string | Place)[]) {
      this.uri = pieces.map((piece) => (typeof piece === "string" ? piece : piece.uri)).join("/");
    }
    create() {}
    delete() {
      for (const path of mockFiles.keys()) if (path.startsWith(this.uri)) mockFiles.delete(path);
    }
    static async downloadFileAsync(address: string, file: Place) {
      if (/[^\w.~:/?#@!$&'()*+,;=%-]|%(?![\da-f]{2})/i.test(address)) throw new Error("Illegal character");
      mockFiles.set(file.uri, "half");
      await new Promise((resolve) => setTimeout(resolve));
      if (address.includes("gone")) throw new Error("404");
      mockFiles.set(file.uri, address);
      return file;
    }
  }
  return { Directory: Place, File: Place, Paths: { cache: new Place("file:///cache") } };
});

test("files of the same name don't overwrite each other", async () => {
  const [first, second] = await Promise.all(["one", "two"].map((address) => downloadToCache(address, "image.png")));
  first!.remove();
  expect([...mockFiles]).toEqual([[second!.uri, "two"]]);
  expect(second!.uri).toMatch(/\/image\.png$/);
  second!.remove();
  expect(mockFiles.size).toBe(0);
});

test("a download that breaks off leaves nothing behind", async () => {
  await expect(downloadToCache("gone", "image.png")).rejects.toThrow("404");
  expect(mockFiles.size).toBe(0);
});

test.each([
  ["https://a.test/x%20y.png?w=1|2&q={3}", "https://a.test/x%20y.png?w=1%7C2&q=%7B3%7D"],
  ["https://a.test/100%/[a] b.png", "https://a.test/100%25/%5Ba%5D%20b.png"],
])("%s is encoded as Android needs it", async (address, written) => {
  const { remove } = await downloadToCache(address, "image.png");
  expect([...mockFiles.values()]).toEqual([written]);
  remove();
});
