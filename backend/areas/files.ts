/*
 * Takes in files in three steps and keeps them in memory. First the client asks for an address,
 * which registers name, type and signature. Then it sends the bytes there with PUT. At last it
 * registers the upload, which makes it an attachment of a chat, a project or the vault. An entry's
 * `read` function exists only once the bytes are there, and the later steps go by that.
 */
import { randomUUID } from "node:crypto";

import { Hono } from "hono";

import type * as api from "../../src/api/generated/types.gen.ts";
import { type AddOperation, type Env, found, HttpError } from "../api.ts";
import type { User, Server, State } from "../state.ts";
import { projectFor } from "./project-access.ts";

const GIGABYTE = 1024 ** 3;
const STORAGE_LIMIT = 5 * GIGABYTE;

/**
 * A file without a known size counts as 0.
 */
const sizeOf = (files: readonly api.Attachment[]) => files.reduce((sum, file) => sum + (file.metadata?.size ?? 0), 0);

/** Uploads and downloads, at addresses that need no token. */
export function fileStore(server: Server): Hono<Env> {
  const app = new Hono<Env>();
  // Turns an address back into the key of `state.files`. The address says `my%20file.pdf` where
  // the key has `my file.pdf`.
  const pathOf = (address: string) => decodeURIComponent(new URL(address).pathname.replace(/^\/files\//, ""));

  app.put("/files/*", async (c) => {
    const file = server.state.files.get(pathOf(c.req.url));
    // An address takes one upload only: once `read` is set, a second PUT gets a 403, even with the
    // right signature.
    const isSigned = file && !file.read && c.req.query("signature") === file.signature;
    // The type must match to the letter, because downloads are later served with the registered
    // one.
    if (!isSigned || c.req.header("content-type") !== file.type) return c.text("SignatureDoesNotMatch", 403);
    const bytes = new Uint8Array(await c.req.arrayBuffer());
    // An empty file has arrived too. That is why others check `read` and not the size.
    Object.assign(file, { size: bytes.length, read: () => bytes });
    return c.body(null, 200);
  });

  app.get("/files/*", (c) => {
    const file = server.state.files.get(pathOf(c.req.url));
    if (!file?.read) return c.text("NoSuchKey", 404);
    const headers: Record<string, string> = { "content-type": file.type, "x-content-type-options": "nosniff" };
    // An uploaded HTML file must not run scripts in this origin. Browsers show no PDF in a sandbox.
    if (file.type !== "application/pdf") headers["content-security-policy"] = "sandbox";
    return c.body(file.read() as Uint8Array<ArrayBuffer>, 200, headers);
  });
  return app;
}

/**
 * Looks up all ids before removing any. If one of three is unknown, the 404 leaves the list as it
 * was.
 */
function removeFrom(files: readonly api.Attachment[], ids: readonly string[]): api.Attachment[] {
  for (const id of ids) {
    found(
      files.find((file) => file.id === id),
      "NOT_FOUND",
      "file",
    );
  }
  return files.filter(({ id }) => !ids.includes(id));
}

function storeAttachment(state: State, me: User, { attachment, chatId, projectId }: api.UploadRegistration) {
  const stored = state.files.get(attachment.gcsId);
  if (!stored?.read) throw new HttpError(400, "ATTACHMENT_PROCESSING_TIMEOUT", "The file has not arrived.");
  // The size is that of the bytes received, whatever the client claimed, since the storage limit
  // adds up these numbers.
  const record: api.Attachment = { ...attachment, metadata: { size: stored.size } };
  // A chat's file gets a new id and is only returned. It enters no list here and doesn't count
  // towards the vault.
  if (chatId) return { ...record, id: randomUUID() };

  if (projectId) {
    const project = projectFor(state, me, projectId, "ADD_KNOWLEDGE");
    // A file registered again under the same id replaces the older record and moves to the front.
    project.files = [record, ...project.files.filter(({ id }) => id !== record.id)];
    Object.assign(project, { hasUnreadFiles: true, updatedAt: Date.now() });
  } else {
    // Exactly 5 GB still fits: 4 GB stored and 1 GB new pass, one byte more gets a 413.
    if (sizeOf(me.vault) + stored.size > STORAGE_LIMIT) {
      throw new HttpError(413, "STORAGE_LIMIT_EXCEEDED", "The vault is full.");
    }
    me.vault = [record, ...me.vault.filter(({ id }) => id !== record.id)];
  }
  return record;
}

export function filesArea(on: AddOperation) {
  on<api.PostV1UserGetPresignedUrlData, api.PostV1UserGetPresignedUrlResponses>(
    "POST",
    "/v1/user/getPresignedUrl",
    ({ state, server: { origin }, body }) => {
      const signed = body.files.map(({ id, name, type }) => {
        const fileName = `uploads/${randomUUID()}/${name}`;
        // The client gets this type back, as its PUT has to send the very same.
        const contentType = type || "application/octet-stream";
        const signature = randomUUID();
        state.files.set(fileName, { type: contentType, signature, size: 0 });
        // Encoded piece by piece, so that the slashes stay but a `?` in a file's name can't begin
        // the query.
        const path = fileName.split("/").map(encodeURIComponent).join("/");
        return [id, { url: `${origin}/files/${path}?signature=${signature}`, contentType, fileName }] as const;
      });
      return { signedUrls: Object.fromEntries(signed) };
    },
  );

  on<api.PostV2UserUploadData, api.PostV2UserUploadResponses>("POST", "/v2/user/upload", ({ state, me, body }) => ({
    attachment: storeAttachment(state, me, body),
  }));

  // `total` and `used` cover the whole vault, not just the page. An offset beyond the end gives an
  // empty page.
  on<api.PostV1UserVaultListData, api.PostV1UserVaultListResponses>(
    "POST",
    "/v1/user/vault/list",
    ({ me, body: { limit, offset } }) => ({
      attachments: me.vault.slice(offset, offset + limit),
      storageInfo: { used: sizeOf(me.vault), limit: STORAGE_LIMIT },
      total: me.vault.length,
    }),
  );

  on<api.DeleteV2UserAttachmentsDeleteSingleData, api.DeleteV2UserAttachmentsDeleteSingleResponses>(
    "DELETE",
    "/v2/user/attachments/delete/single",
    ({ state, me, body: { id, projectId } }) => {
      // Files of a project need the right to add knowledge, also for deleting.
      const owner = projectId ? projectFor(state, me, projectId, "ADD_KNOWLEDGE") : undefined;
      if (owner) owner.files = removeFrom(owner.files, [id]);
      else me.vault = removeFrom(me.vault, [id]);
    },
  );

  on<api.DeleteV2UserAttachmentsDeleteMultipleData, api.DeleteV2UserAttachmentsDeleteMultipleResponses>(
    "DELETE",
    "/v2/user/attachments/delete/multiple",
    ({ me, body }) => {
      me.vault = removeFrom(me.vault, body.attachmentIds);
    },
  );
}
