/*
 * Checks uploads against a small file system in memory, where a map holds the bytes by address and
 * a mock records what was sent. Each address is uploaded once in full and once with a size check
 * that throws. The three cases are a cached file, a document with a known size and one that
 * reports none.
 */
import type * as UploadFile from "./upload-file";

/** What lies on the phone, by its address. */
const mockFiles = new Map<string, Uint8Array>();
const mockSent = jest.fn();

jest.mock("../device/random-uuid", () => ({ randomUUID: () => "copy" }));
jest.mock("expo-file-system", () => {
  class File {
    uri: string;
    constructor(...pieces: string[]) {
      this.uri = pieces.join("/");
    }
    get size() {
      // Such a document reports 0 although it has bytes. Its copy has another address, and so
      // reports the true size.
      return this.uri.endsWith("unsized") ? 0 : mockFiles.get(this.uri)!.length;
    }
    copy = async ({ uri }: File) => void mockFiles.set(uri, mockFiles.get(this.uri)!);
    delete = () => mockFiles.delete(this.uri);
    get exists() {
      return mockFiles.has(this.uri);
    }
    async upload() {
      const bytes = mockFiles.get(this.uri)!;
      // Uploading the unsized document directly fails here, with 0 bytes expected and 3 received,
      // so the case passes only by way of the copy.
      if (bytes.length !== this.size) throw new Error(`expected ${this.size} bytes but received ${bytes.length}`);
      mockSent(bytes);
      return { status: 200 };
    }
  }
  return { File, Paths: { cache: "file:///cache" }, UploadType: {} };
});

const { uploadFile } = jest.requireActual<typeof UploadFile>("./upload-file");

test.each(["file:///cache/notes.pdf", "content://documents/document/7", "content://documents/document/unsized"])(
  "%s goes up whole, or not at all when it is too large",
  async (uri) => {
    const bytes = new Uint8Array([1, 2, 3]);
    mockFiles.set(uri, bytes);
    const upload = { uri, mimeType: "application/pdf", url: "https://storage.test/put", onProgress: () => {} };
    expect(await uploadFile(upload)).toBe(200);
    expect(mockSent).toHaveBeenLastCalledWith(bytes);

    mockSent.mockClear();
    const refuse = (size: number) => {
      throw new Error(`${size} bytes are too many`);
    };
    await expect(uploadFile({ ...upload, checkSize: refuse })).rejects.toThrow("3 bytes are too many");
    expect(mockSent).not.toHaveBeenCalled();
    // Deleting gives true only if the upload left the source in place. The map is then empty only
    // if the temporary copies are gone too.
    expect(mockFiles.delete(uri) && mockFiles.size).toBe(0);
  },
);
