/*
 * Shows one form whose fields, texts and button depend on the mode, which the parent holds. Typed
 * values go into shared state, the rules are checked against them at each render, and an error is
 * shown only for fields marked as left. Submitting marks them all, stops if a problem remains, and
 * otherwise calls the session function for the mode. Switching the mode clears what belongs to the
 * old form but keeps the name, the address and the cooldown. After a reset link is sent, the same
 * sheet turns into its confirmation.
 */
import { useEffect, useRef, useState } from "react";
import { Keyboard, Pressable, View, type TextInput } from "react-native";

import { NAME_MAX_LENGTH } from "@/account/account-rules";
import { describeError } from "@/api/errors";
import { useAuth } from "@/api/session";
import { Button } from "@/design/controls/button";
import { cn } from "@/design/text/cn";
import { Text } from "@/design/text/text";
import { RichText, useText } from "@/i18n";
import { formatSeconds } from "@/utils/clock";
import { hapticFail } from "@/utils/haptics";

import { AuthField, PasswordField, SubmitError } from "./fields";
import { authProblems, type AuthField as Field, type AuthMode, type AuthValues } from "./auth-rules";
import { useCooldown } from "./cooldown";

/** Opening the keyboard earlier would disturb the sheet's animation. */
const FIRST_FOCUS_MS = 350;

type AuthSheetProps = { mode: AuthMode; onModeChange: (mode: AuthMode) => void };

/** One form to sign in, sign up and request a reset link, so that the typed text stays when the user switches. */
export function AuthSheet({ mode, onModeChange }: AuthSheetProps) {
  const t = useText();
  const { signIn, signUp, sendPasswordReset } = useAuth();
  const [values, setValues] = useState<AuthValues>({ name: "", email: "", password: "" });
  // A field has no entry until it is used, then goes from "typed" to "left". Only "left" lets its
  // error show.
  const [touched, setTouched] = useState<Partial<Record<Field, "typed" | "left">>>({});
  const [isPasswordShown, setPasswordShown] = useState(false);
  const [message, setMessage] = useState<string>();
  // The address of the last reset link, or undefined while none was sent from the form now
  // showing. When set, it hides the email field and switches the header to the confirmation.
  const [sentTo, setSentTo] = useState<string>();
  const [isSubmitting, setSubmitting] = useState(false);
  // Switching the mode doesn't touch the cooldown, so leaving the reset form and returning to it
  // can't shorten the wait.
  const cooldown = useCooldown();
  const isCoolingDown = cooldown.remaining > 0;
  const nameInput = useRef<TextInput>(null);
  const emailInput = useRef<TextInput>(null);
  const passwordInput = useRef<TextInput>(null);
  // Carries a wish to focus the name field from the switch to the effect that runs after the new
  // mode has rendered. It is a ref because changing it needs no render.
  const focusesName = useRef(false);
  // Fixed at the first render, so a later change of mode doesn't start the timer for the first
  // focus again.
  const [firstInput] = useState(() => (mode === "signUp" ? nameInput : emailInput));

  useEffect(() => {
    const timer = setTimeout(() => {
      // A user who tapped a field before the timer fired keeps the focus there.
      const isTyping = [nameInput, emailInput, passwordInput].some(({ current }) => current?.isFocused());
      if (!isTyping) firstInput.current?.focus();
    }, FIRST_FOCUS_MS);
    return () => clearTimeout(timer);
  }, [firstInput]);

  // The name field exists only in sign-up mode, so it can be focused no earlier than after the
  // render with that mode. The flag is then cleared, so that each wish is used once.
  useEffect(() => {
    if (mode === "signUp" && focusesName.current) nameInput.current?.focus();
    focusesName.current = false;
  }, [mode]);

  // Computed from the current values at each render, so an error that is showing disappears as
  // soon as the text becomes valid.
  const problems = authProblems(mode, values);

  /** The props that all three fields need. An error shows once the user has typed something and left the field. */
  const field = (name: Field) => {
    const problem = problems[name];
    return {
      value: values[name],
      onChangeText: (text: string) => {
        setValues((current) => ({ ...current, [name]: text }));
        // The existing entry is spread last and wins, so a field marked "left" stays so while its
        // text is corrected. For example, a name "A" that was left shows its error, and typing
        // "An" removes it without another blur.
        setTouched((current) => ({ [name]: "typed", ...current }));
      },
      onBlur: () => {
        // An empty field that was never used gets no mark. One that was typed in and emptied does,
        // and so does an address kept from another form, whose mark was cleared by the switch.
        if (values[name] !== "" || touched[name]) setTouched((current) => ({ ...current, [name]: "left" }));
      },
      error: problem && touched[name] === "left" ? t(problem) : undefined,
    };
  };

  function switchMode(next: AuthMode) {
    const isKeyboardUp = Keyboard.isVisible();
    // The keyboard closes when the focused field disappears, so the focus moves to one that stays.
    if (isKeyboardUp) emailInput.current?.focus();
    // The name field isn't mounted yet at this point, so the email field holds the keyboard open
    // until the effect above moves the focus on.
    focusesName.current = isKeyboardUp && next === "signUp";
    setValues((current) => ({ ...current, password: "" }));
    // Without this, an invalid address carried over would show its error in the new form before
    // the user has been in the field.
    setTouched({});
    setMessage(undefined);
    setSentTo(undefined);
    onModeChange(next);
  }

  async function submit() {
    // The keyboard's submit key still works while the form's button is disabled.
    if (isSubmitting || (mode === "reset" && isCoolingDown)) return;
    // Marks every field, so that all problems of the form show at once, even in fields the user
    // never entered. Fields that the mode hides have no problems to show.
    setTouched({ name: "left", email: "left", password: "left" });
    if (Object.keys(problems).length > 0) {
      hapticFail();
      return;
    }
    setSubmitting(true);
    setMessage(undefined);
    try {
      if (mode === "signUp") await signUp(values.name, values.email, values.password);
      if (mode === "signIn") await signIn(values.email, values.password);
      // Only a successful sign-in or sign-up gets here with such a mode. A refused one throws and
      // continues in the catch block, which leads to the line that frees the button.
      if (mode !== "reset") return; // The button stays busy until the session shows the next screen.
      await sendPasswordReset(values.email);
      // Trimmed for the confirmation text only; the session received the address as typed.
      setSentTo(values.email.trim());
      // Started only after the request has succeeded, so a failed one can be repeated at once.
      cooldown.start();
    } catch (failure) {
      setMessage(describeError(failure));
      hapticFail();
    }
    // Reached after any failure and after a reset link was sent.
    setSubmitting(false);
  }

  const resetLabel = () => {
    // After a switch away and back the address is forgotten, so the button has its first label
    // again, though it stays disabled until the cooldown ends. While the confirmation shows, it
    // counts down instead, from "Resend in 1:00".
    if (sentTo === undefined) return t("auth.sendResetLink");
    return isCoolingDown ? t("auth.resendIn", { time: formatSeconds(cooldown.remaining) }) : t("auth.resendLink");
  };
  const submitLabel = { signIn: () => t("common.continue"), signUp: () => t("auth.createAccount"), reset: resetLabel };

  return (
    <View className="w-full max-w-110 gap-4 self-center px-6 pt-2 pb-6">
      {sentTo === undefined ? (
        <SheetHeader title={t(`auth.sheet.${mode}.title`)} subtitle={t(`auth.sheet.${mode}.subtitle`)} />
      ) : (
        <SheetHeader title={t("auth.resetSent.title")} subtitle={t("auth.resetSent.subtitle", { email: sentTo })} />
      )}
      {mode === "signUp" && (
        <AuthField
          ref={nameInput}
          label={t("auth.name")}
          placeholder={t("auth.name")}
          autoCapitalize="words"
          autoComplete="name"
          maxLength={NAME_MAX_LENGTH}
          returnKeyType="next"
          submitBehavior="submit"
          onSubmitEditing={() => emailInput.current?.focus()}
          {...field("name")}
        />
      )}
      {sentTo === undefined && (
        <AuthField
          ref={emailInput}
          label={t("auth.email")}
          placeholder={t("auth.emailPlaceholder")}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="email"
          keyboardType="email-address"
          returnKeyType={mode === "reset" ? "send" : "next"}
          submitBehavior={mode === "reset" ? "blurAndSubmit" : "submit"}
          onSubmitEditing={() => (mode === "reset" ? void submit() : passwordInput.current?.focus())}
          {...field("email")}
        />
      )}
      {mode !== "reset" && (
        <PasswordField
          ref={passwordInput}
          label={t("auth.password")}
          placeholder={t("auth.password")}
          autoComplete={mode === "signUp" ? "new-password" : "current-password"}
          returnKeyType="go"
          submitBehavior="blurAndSubmit"
          onSubmitEditing={() => void submit()}
          isShown={isPasswordShown}
          onToggle={() => setPasswordShown((isShown) => !isShown)}
          {...field("password")}
        />
      )}
      {mode === "signIn" && (
        <Pressable
          role="button"
          className="self-end active:opacity-60"
          hitSlop={12}
          onPress={() => switchMode("reset")}
        >
          <Text variant="subhead" weight="semibold" tone="default">
            {t("auth.forgotPassword")}
          </Text>
        </Pressable>
      )}
      <SubmitError message={message} />
      <Button
        label={submitLabel[mode]()}
        isLoading={isSubmitting}
        disabled={mode === "reset" && isCoolingDown}
        onPress={() => void submit()}
      />
      <Pressable
        role="button"
        disabled={isSubmitting}
        hitSlop={4}
        className={cn("items-center py-2 active:opacity-60", isSubmitting && "opacity-50")}
        onPress={() => switchMode(mode === "signIn" ? "signUp" : "signIn")}
      >
        <SwitchLine mode={mode} />
      </Pressable>
    </View>
  );
}

function SheetHeader({ title, subtitle }: { title: string; subtitle: string }) {
  return (
    <View className="items-center gap-2 pb-2">
      <Text role="heading" variant="title-1" weight="semibold" tone="default" className="text-center">
        {title}
      </Text>
      <Text variant="subhead" tone="muted" className="max-w-75 text-center">
        {subtitle}
      </Text>
    </View>
  );
}

/**
 * The link inside the sentence is only styled, not pressable by itself: the Pressable around this
 * line handles the tap. In reset mode the whole line is the way back to signing in.
 */
function SwitchLine({ mode }: { mode: AuthMode }) {
  const t = useText();
  if (mode === "reset") {
    return (
      <Text variant="subhead" weight="semibold" tone="default">
        {t("auth.backToLogIn")}
      </Text>
    );
  }
  return (
    <Text variant="subhead" tone="muted" className="text-center">
      <RichText
        text={mode === "signIn" ? "auth.noAccount" : "auth.haveAccount"}
        tags={{ link: <Text weight="semibold" tone="default" /> }}
      />
    </Text>
  );
}
