import { useState } from "react";
import { ScrollView, View } from "react-native";

import {
  hasProjectDetailErrors,
  PROJECT_FIELD_LIMITS,
  validateProjectDetails,
  type ProjectDetailErrors,
  type ProjectDetails,
} from "@/api/project-details";
import { Button } from "@/design/controls/button";
import { ButtonRow } from "@/design/controls/button-row";
import { TextField, type TextFieldProps } from "@/design/controls/text-field";
import { BottomSheet } from "@/design/dialogs/bottom-sheet";
import { Text } from "@/design/text/text";
import { useText } from "@/i18n";

import { SymbolPicker } from "./symbol-picker";
import { forgetDetails, keepDetails, unsavedDetails } from "./unsaved-details";

type ProjectFormProps = {
  /** Submitted details are kept under this key until the caller has saved them and calls `forgetDetails`. */
  draftKey: string;
  title: string;
  submitLabel: string;
  initial?: Partial<ProjectDetails>;
  /** The details are being saved, and can't be changed until that has succeeded or failed. */
  isPending: boolean;
  /** `initial` is still loading: the user can write, but not submit yet. */
  isPreparing?: boolean;
  onDismiss: () => void;
  /**
   * Gets all details as they were typed, and those that the user has changed. The caller closes the sheet once they are
   * saved.
   */
  onSubmit: (details: ProjectDetails, changed: Partial<ProjectDetails>) => void;
};

/** The form for the details of a new or an existing project. */
export const ProjectFormSheet = ({ isPresented, ...form }: ProjectFormProps & { isPresented: boolean }) => (
  <BottomSheet isOpen={isPresented} size="full" label={form.title} onClose={form.onDismiss}>
    <ProjectForm {...form} />
  </BottomSheet>
);

function ProjectForm({
  draftKey,
  title,
  submitLabel,
  initial = {},
  isPending,
  isPreparing = false,
  onDismiss,
  onSubmit,
}: ProjectFormProps) {
  const t = useText();
  const [showsErrors, setShowsErrors] = useState(false);
  const [typed, setTyped] = useState<Partial<ProjectDetails>>({});
  const change = (changed: Partial<ProjectDetails>) => setTyped((before) => ({ ...before, ...changed }));
  /** What the user has changed, now or before. All other fields follow `initial`, also when it is loaded later. */
  const changes = { ...unsavedDetails(draftKey, initial), ...typed };
  const details: ProjectDetails = {
    name: changes.name ?? initial.name ?? "",
    description: changes.description ?? initial.description ?? "",
    systemPrompt: changes.systemPrompt ?? initial.systemPrompt ?? "",
    symbol: changes.symbol ?? initial.symbol,
  };
  const errors = validateProjectDetails(details);

  function submit() {
    if (hasProjectDetailErrors(errors)) return setShowsErrors(true);
    keepDetails(draftKey, changes, initial);
    onSubmit(details, changes);
  }

  function cancel() {
    forgetDetails(draftKey);
    onDismiss();
  }

  const field = (name: keyof ProjectDetailErrors): TextFieldProps => ({
    value: details[name],
    editable: !isPending,
    maxLength: PROJECT_FIELD_LIMITS[name],
    error: showsErrors && errors[name] ? t(`projects.validation.${errors[name]}`) : undefined,
    onChangeText: (text) => change({ [name]: text }),
  });

  return (
    <ScrollView
      className="flex-1"
      contentContainerClassName="gap-5 px-5 pt-3 pb-safe-offset-4"
      keyboardShouldPersistTaps="handled"
      overScrollMode="never"
    >
      <Text variant="body" weight="semibold" tone="default" role="heading">
        {title}
      </Text>
      <View className="gap-1.5">
        <Text variant="footnote" weight="medium" tone="muted">
          {t("projects.form.icon")}
        </Text>
        <SymbolPicker
          value={details.symbol}
          stored={initial.symbol}
          isDisabled={isPending}
          onChange={(symbol) => change({ symbol })}
        />
      </View>
      <TextField {...field("name")} label={t("projects.form.name")} placeholder={t("projects.form.namePlaceholder")} />
      <TextField
        {...field("description")}
        multiline
        label={t("projects.form.description")}
        placeholder={t("projects.form.descriptionPlaceholder")}
      />
      <TextField
        {...field("systemPrompt")}
        multiline
        label={t("projects.form.instructions")}
        placeholder={t("projects.form.instructionsPlaceholder")}
      />
      <ButtonRow>
        <Button variant="secondary" label={t("common.cancel")} disabled={isPending || isPreparing} onPress={cancel} />
        <Button label={submitLabel} isLoading={isPending || isPreparing} onPress={submit} />
      </ButtonRow>
    </ScrollView>
  );
}
