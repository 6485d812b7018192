import { deleteV2UserAttachmentsDeleteMultiple, deleteV2UserAttachmentsDeleteSingle } from "./operations";

// The backend reads some of these from the body and some from the address, so both carry them.

export async function deleteProjectAttachment(id: string, projectId: string): Promise<void> {
  await deleteV2UserAttachmentsDeleteSingle({ body: { id, projectId }, query: { id, projectId }, throwOnError: true });
}

export async function deleteVaultAttachments(attachmentIds: readonly string[]): Promise<void> {
  const [id, ...others] = attachmentIds;
  if (id !== undefined && others.length === 0) {
    await deleteV2UserAttachmentsDeleteSingle({ body: { id }, query: { id }, throwOnError: true });
    return;
  }
  const all = { attachmentIds: [...attachmentIds] };
  await deleteV2UserAttachmentsDeleteMultiple({ body: all, query: all, throwOnError: true });
}
