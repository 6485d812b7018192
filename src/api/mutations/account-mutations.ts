import { deleteVaultAttachments } from "../attachments";
import { mergeSettings, shareCraft } from "../helpers";
import {
  deleteV1UserCraftsShareMutation,
  deleteV1UserShareChatSharedChatIdMutation,
  postV1UserEmailVerificationMutation,
  postV1UserSurveyCollectSurveyDataMutation,
  postV2UserSettingsMutation,
} from "../operations";
import { QOI } from "../paged-queries";
import { QO } from "../queries";
import { define, refresh, refreshOnSuccess, refreshWhenSettled, send } from "./definition";
import { OptimisticChange, showPendingChanges } from "./optimistic-change";

export const accountMutations = {
  CraftShare: define(shareCraft, {
    onSuccess: refreshOnSuccess(() => [QOI.SharedCrafts.queryKey]),
  }),
  EmailVerification: define(send(postV1UserEmailVerificationMutation())),
  SharedChatDelete: define(send(deleteV1UserShareChatSharedChatIdMutation()), {
    onSettled: refreshWhenSettled(() => [QOI.SharedChats.queryKey]),
  }),
  SharedCraftDelete: define(send(deleteV1UserCraftsShareMutation()), {
    onSettled: refreshWhenSettled(() => [QOI.SharedCrafts.queryKey]),
  }),
  SurveyCollect: define(send(postV1UserSurveyCollectSurveyDataMutation())),
  UserSettingsUpdate: define(send(postV2UserSettingsMutation()), {
    scope: { id: "user-settings" },
    onMutate: async ({ body }, { client }) => {
      const { queryKey } = QO.UserSettings;
      await client.cancelQueries({ queryKey });
      return new OptimisticChange(client, [queryKey], () =>
        client.setQueryData(queryKey, (answer) => answer && { ...answer, data: mergeSettings(answer.data, body) }),
      );
    },
    onError: (_error, _variables, change) => void change?.takeBack(),
    onSettled: async (_result, _error, _variables, change, { client }) => {
      await refresh(client, QO.UserSettings.queryKey);
      showPendingChanges(client, change);
    },
  }),
  VaultAttachmentsDelete: define(deleteVaultAttachments, {
    onSuccess: refreshOnSuccess(() => [QOI.VaultItems.queryKey]),
  }),
};
