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
import { mergeSettings } from "../user-settings";
import { defineMutation, defineDeletion, deleteTogether, sendOperation } from "./define-mutation";
import { cacheUpdate, OptimisticChange } from "./optimistic-change";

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
  UserSettingsUpdate: defineMutation(sendOperation(postV2UserSettingsMutation()), {
    scope: { id: "user-settings" },
    isRepeatable: true,
    onMutate: async ({ body }, { client }) => {
      const { queryKey } = QO.UserSettings;
      await client.cancelQueries({ queryKey });
      return new OptimisticChange(client, [
        cacheUpdate(queryKey, (settings) => ({ ...settings, data: mergeSettings(settings.data, body) })),
      ]);
    },
    onError: (_error, _variables, change) => change?.rollBack(),
    onSuccess: (_result, _variables, change) => change.commit(),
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
