/*
 * Asks for a description of the problem and then opens the sheet that confirms the deletion. The
 * reason comes from the route and is checked against the known ones before `Details` is shown.
 * `Details` holds the text and whether the sheet is open, and hands the sheet both the reason and
 * the trimmed description.
 */
import { Redirect, useLocalSearchParams } from "expo-router";
import { useState } from "react";

import { TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { DELETE_ACCOUNT_REASONS, type DeleteAccountReason } from "@/utils/events";

import { DeleteAccountSheet } from "./delete-account-sheet";
import { DeleteAccountStep } from "./delete-account-step";

const DESCRIPTION_MIN_LENGTH = 10;

/** Second step: a description of the problem. A link with an unknown reason leads to the first step. */
export function DeleteAccountDetailsScreen() {
  const { reason } = useLocalSearchParams();
  // A route parameter can be missing, repeated or any text. Searching the list yields a typed
  // reason or undefined.
  const known = DELETE_ACCOUNT_REASONS.find((each) => each === reason);
  return known ? <Details reason={known} /> : <Redirect href="/(settings)/delete-account" />;
}

function Details({ reason }: { reason: DeleteAccountReason }) {
  const t = useText();
  const [text, setText] = useState("");
  const [isConfirming, setConfirming] = useState(false);
  // Spaces at the ends don't count towards the minimum: "bad   " has 3 characters, not 6. The
  // sheet gets this trimmed text too.
  const description = text.trim();
  return (
    <>
      <DeleteAccountStep
        title={t("account.deleteAccount.tellUsMore")}
        subtitle={t(`account.deleteAccount.reasons.${reason}`)}
        actionLabel={t("account.deleteAccount.proceed")}
        canContinue={description.length >= DESCRIPTION_MIN_LENGTH}
        onContinue={() => setConfirming(true)}
      >
        <TextInput
          multiline
          autoFocus
          aria-label={t("account.deleteAccount.tellUsMore")}
          placeholder={t("account.deleteAccount.describeProblem", { min: DESCRIPTION_MIN_LENGTH })}
          className="min-h-40 px-4 py-3.5 align-top web:field-sizing-content web:resize-none"
          value={text}
          onChangeText={setText}
        />
      </DeleteAccountStep>
      <DeleteAccountSheet
        reason={reason}
        description={description}
        isPresented={isConfirming}
        onDismiss={() => setConfirming(false)}
      />
    </>
  );
}
