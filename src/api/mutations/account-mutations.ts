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
import { define, refreshOnSuccess, refreshWhenSettled, removeWhenSettled, send, sendDeletion } from "./definition";
import { alter, OptimisticChange } from "./optimistic-change";

export const accountMutations = {
  CraftShare: define(shareCraft, {
    onSuccess: refreshOnSuccess(() => [QOI.SharedCrafts.queryKey]),
  }),
  EmailVerification: define(send(postV1UserEmailVerificationMutation())),
  SharedChatDelete: define(sendDeletion(deleteV1UserShareChatSharedChatIdMutation()), {
    onSettled: refreshWhenSettled(() => [QOI.SharedChats.queryKey]),
  }),
  SharedCraftDelete: define(sendDeletion(deleteV1UserCraftsShareMutation()), {
    onSettled: removeWhenSettled(({ query }) => ({ queryKey: QOI.SharedCrafts.queryKey, ids: [query.id] })),
  }),
  SurveyCollect: define(send(postV1UserSurveyCollectSurveyDataMutation())),
  UserSettingsUpdate: define(send(postV2UserSettingsMutation()), {
    scope: { id: "user-settings" },
    onMutate: async ({ body }, { client }) => {
      const { queryKey } = QO.UserSettings;
      await client.cancelQueries({ queryKey });
      return new OptimisticChange(client, [
        alter(queryKey, (answer) => ({ ...answer, data: mergeSettings(answer.data, body) })),
      ]);
    },
    onError: (_error, _variables, change) => change?.takeBack(),
    onSuccess: (_result, _variables, change) => change.keep(),
    onSettled: refreshWhenSettled(() => [QO.UserSettings.queryKey]),
  }),
  VaultAttachmentsDelete: define(deleteVaultAttachments, {
    onSettled: removeWhenSettled((ids) => ({ queryKey: QOI.VaultItems.queryKey, ids })),
  }),
};
