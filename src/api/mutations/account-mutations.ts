import { deleteVaultAttachments } from "../attachments";
import {
  deleteV1UserCraftsShareMutation,
  deleteV1UserShareChatSharedChatIdMutation,
  postV1UserEmailVerificationMutation,
  postV1UserSurveyCollectSurveyDataMutation,
  postV2UserSettingsMutation,
} from "../operations";
import { QOI } from "../paged-queries";
import { QO } from "../queries";
import { shareCraft } from "../sharing";
import { mergeSettings, type SettingsChange } from "../user-settings";
import { defineMutation, defineDeletion, deleteTogether, sendOperation } from "./define-mutation";

const updateSettings = sendOperation(postV2UserSettingsMutation());

export const accountMutations = {
  CraftShare: defineMutation(shareCraft, { isRepeatable: true, invalidates: () => [QOI.SharedCrafts.queryKey] }),
  EmailVerification: defineMutation(sendOperation(postV1UserEmailVerificationMutation())),
  SharedChatDelete: defineDeletion(sendOperation(deleteV1UserShareChatSharedChatIdMutation()), {
    updates: ({ path }) => ({ queryKey: QOI.SharedChats.queryKey, removed: [path.sharedChatId] }),
  }),
  SharedCraftDelete: defineDeletion(sendOperation(deleteV1UserCraftsShareMutation()), {
    updates: ({ query }) => ({ queryKey: QOI.SharedCrafts.queryKey, removed: [query.id] }),
  }),
  SurveyCollect: defineMutation(sendOperation(postV1UserSurveyCollectSurveyDataMutation())),
  UserSettingsUpdate: defineMutation(({ body }: SettingsChange, context) => updateSettings({ body }, context), {
    meta: { isOfSettings: true },
    isRepeatable: true,
    subjects: () => ["user settings"],
    onSuccess: async (_result, { body }, _turn, { client }) => {
      const { queryKey } = QO.UserSettings;
      // The response to an earlier request would undo it.
      await client.cancelQueries({ queryKey });
      client.setQueryData(
        queryKey,
        (settings) => settings && { ...settings, data: mergeSettings(settings.data, body) },
      );
    },
    invalidates: () => [QO.UserSettings.queryKey],
  }),
  VaultAttachmentsDelete: defineDeletion(
    (ids: readonly string[]) =>
      deleteTogether(
        ids,
        () => deleteVaultAttachments(ids),
        (id) => deleteVaultAttachments([id]),
      ),
    { updates: (ids) => ({ queryKey: QOI.VaultItems.queryKey, removed: ids }) },
  ),
};
