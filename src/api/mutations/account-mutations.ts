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
import { define, defineDeletion, deleteTogether, send } from "./definition";
import { alter, OptimisticChange } from "./optimistic-change";

export const accountMutations = {
  CraftShare: define(shareCraft, { alters: () => [QOI.SharedCrafts.queryKey] }),
  EmailVerification: define(send(postV1UserEmailVerificationMutation())),
  SharedChatDelete: defineDeletion(send(deleteV1UserShareChatSharedChatIdMutation()), {
    removes: ({ path }) => ({ queryKey: QOI.SharedChats.queryKey, ids: [path.sharedChatId] }),
  }),
  SharedCraftDelete: defineDeletion(send(deleteV1UserCraftsShareMutation()), {
    removes: ({ query }) => ({ queryKey: QOI.SharedCrafts.queryKey, ids: [query.id] }),
  }),
  SurveyCollect: define(send(postV1UserSurveyCollectSurveyDataMutation())),
  UserSettingsUpdate: define(send(postV2UserSettingsMutation()), {
    scope: { id: "user-settings" },
    onMutate: async ({ body }, { client }) => {
      const { queryKey } = QO.UserSettings;
      await client.cancelQueries({ queryKey });
      return new OptimisticChange(client, [
        alter(queryKey, (settings) => ({ ...settings, data: mergeSettings(settings.data, body) })),
      ]);
    },
    onError: (_error, _variables, change) => change?.takeBack(),
    onSuccess: (_result, _variables, change) => change.keep(),
    alters: () => [QO.UserSettings.queryKey],
  }),
  VaultAttachmentsDelete: defineDeletion(
    (ids: readonly string[]) =>
      deleteTogether(
        ids,
        () => deleteVaultAttachments(ids),
        (id) => deleteVaultAttachments([id]),
      ),
    { removes: (ids) => ({ queryKey: QOI.VaultItems.queryKey, ids }) },
  ),
};
