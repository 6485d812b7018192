/*
 * Lists the reasons for leaving as radio rows and leads to the details step with the chosen one.
 * The choice lives in this screen's state and travels on as a route parameter, which the next
 * screen checks again.
 */
import { router } from "expo-router";
import Check from "lucide-react-native/icons/check";
import { useState } from "react";

import { Row } from "@/design/lists/row";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";
import { DELETE_ACCOUNT_REASONS, type DeleteAccountReason } from "@/utils/events";
import { hapticSelect } from "@/utils/haptics";

import { DeleteAccountStep } from "./delete-account-step";

/** First step: the reason. */
export function DeleteAccountScreen() {
  const t = useText();
  // Undefined until a row is pressed, which keeps the button to the next step disabled. A reason
  // can be changed but not cleared.
  const [reason, setReason] = useState<DeleteAccountReason>();

  function choose(chosen: DeleteAccountReason) {
    hapticSelect();
    setReason(chosen);
  }

  return (
    <DeleteAccountStep
      title={t("account.deleteAccount.sadToSeeYouGo")}
      subtitle={t("account.deleteAccount.whatWentWrong")}
      actionLabel={t("common.continue")}
      canContinue={reason !== undefined}
      onContinue={() => router.navigate({ pathname: "/(settings)/delete-account-details", params: { reason } })}
    >
      {DELETE_ACCOUNT_REASONS.map((each) => (
        <Row
          key={each}
          role="radio"
          aria-checked={each === reason}
          label={t(`account.deleteAccount.reasons.${each}`)}
          trailing={each === reason && <Icon icon={Check} className="size-5 text-foreground" />}
          onPress={() => choose(each)}
        />
      ))}
    </DeleteAccountStep>
  );
}
