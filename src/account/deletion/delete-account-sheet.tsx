/*
 * Asks the user to type a word and then deletes the account. `DeleteAccountSheet` runs the
 * deletion and knows whether it is under way; `Confirmation` holds the typed text and reports
 * presses through callbacks. A confirmed press tracks an event, sends the reason and description
 * as a survey answer and then calls the session's `deleteAccount`. An alert tells the outcome, and
 * the sheet itself stays open until its owner closes it.
 */
import { useMutation } from "@tanstack/react-query";
import { useState } from "react";
import { View } from "react-native";

import { MO } from "@/api/mutations";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { ButtonRow } from "@/design/controls/button-row";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { showAlert } from "@/design/dialogs/show-alert";
import { showFailure } from "@/design/dialogs/show-failure";
import { cn } from "@/design/text/cn";
import { Text, TextInput } from "@/design/text/text";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";
import type { DeleteAccountReason } from "@/utils/events";
import { hapticFail, hapticSuccess } from "@/utils/haptics";

/** The user has to type this word, in every language. */
const CONFIRMATION = "DELETE";

type DeleteAccountSheetProps = {
  reason: DeleteAccountReason;
  /**
   * Sent with the survey as it is; the caller has already trimmed it and checked its length.
   */
  description: string;
  isPresented: boolean;
  onDismiss: () => void;
};

/** Last step: the user types a word, and the account is deleted. */
export function DeleteAccountSheet({ reason, description, isPresented, onDismiss }: DeleteAccountSheetProps) {
  const t = useText();
  const survey = useMutation(MO.SurveyCollect);
  // Kept outside the sheet's content, because the user can close the sheet and open it again meanwhile.
  const [isDeleting, setDeleting] = useState(false);

  async function deleteAccount() {
    // Ignores presses while a deletion is under way, also after the sheet was closed and opened
    // again.
    if (isDeleting) return;
    analytics.track({ name: "delete_account", parameters: { reason } });
    // Not awaited: the deletion goes on whether or not the answer arrives. A retry sends the event
    // and the answer again.
    survey.mutate({
      body: {
        type: "mobile_feedback_event",
        question: "account_delete",
        answer: { value: [reason] },
        description,
        pageLocation: "delete_account",
        context: "profile",
      },
    });
    setDeleting(true);
    try {
      // Takes the session at the time of the press, without rendering the sheet again whenever the
      // session changes.
      await useAuth.getState().deleteAccount();
      hapticSuccess();
      showAlert({ title: t("account.deleteAccount.deleted") });
    } catch (failure) {
      hapticFail();
      showFailure("account.deleteAccount.failed", failure);
    }
    // Reached after success and failure alike, because the failure is caught above. Without it the
    // guard at the top would block a retry.
    setDeleting(false);
  }

  return (
    <BottomSheet
      isOpen={isPresented}
      size="content"
      label={t("account.deleteAccount.stillWantToDelete")}
      onClose={onDismiss}
    >
      <Confirmation isBusy={isDeleting} onConfirm={() => void deleteAccount()} onGoBack={onDismiss} />
    </BottomSheet>
  );
}

type ConfirmationProps = { isBusy: boolean; onConfirm: () => void; onGoBack: () => void };

/**
 * `isBusy` locks the field and the way back, but leaves the typed word in place for another try.
 */
function Confirmation({ isBusy, onConfirm, onGoBack }: ConfirmationProps) {
  const t = useText();
  const [text, setText] = useState("");
  // Spaces around the word are ignored, but case counts: " DELETE " confirms, "delete" doesn't.
  // The keyboard's capitals are only a help, so the check can't rely on them.
  const isConfirmed = text.trim() === CONFIRMATION;
  // Used as the label as well as the placeholder, which disappears once something is typed.
  const instruction = t("account.deleteAccount.typeToConfirm", { word: CONFIRMATION });
  return (
    <View className="gap-5 px-5 pt-3 pb-4">
      <View className="gap-1.5">
        <Text role="heading" variant="title-3" weight="semibold" tone="default">
          {t("account.deleteAccount.stillWantToDelete")}
        </Text>
        <Text variant="subhead" tone="muted">
          {t("account.deleteAccount.confirmMessage", { word: CONFIRMATION })}
        </Text>
      </View>
      <TextInput
        variant="callout"
        aria-label={instruction}
        placeholder={instruction}
        className={cn("rounded-xl border border-border bg-background px-3.5 py-3", isConfirmed && "border-destructive")}
        autoCapitalize="characters"
        autoComplete="off"
        autoCorrect={false}
        editable={!isBusy}
        value={text}
        onChangeText={setText}
      />
      <ButtonRow>
        <Button variant="secondary" label={t("account.deleteAccount.goBack")} disabled={isBusy} onPress={onGoBack} />
        <Button
          variant="destructive"
          label={t("account.profile.deleteAccount")}
          disabled={!isConfirmed}
          isLoading={isBusy}
          onPress={onConfirm}
        />
      </ButtonRow>
    </View>
  );
}
