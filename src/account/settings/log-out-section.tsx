import LogOut from "lucide-react-native/icons/log-out";
import { useState } from "react";

import { ConfirmDialog } from "@/design/dialogs/confirm-dialog";
import { Row, RowLabel } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { Icon } from "@/design/text/icon";
import { useText } from "@/i18n";
import { analytics } from "@/utils/analytics";

import { startSignOut } from "../sign-out";

export function LogOutSection() {
  const t = useText();
  const [isAsking, setAsking] = useState(false);

  function logOut() {
    setAsking(false);
    // Before the sign-out, so that it still names the user.
    analytics.track({ name: "sign_out" });
    startSignOut();
  }

  return (
    <>
      <Section>
        <Row onPress={() => setAsking(true)}>
          <Icon icon={LogOut} className="size-5 text-foreground" />
          <RowLabel label={t("settings.logOut")} />
        </Row>
      </Section>
      <ConfirmDialog
        visible={isAsking}
        destructive
        title={t("settings.logOutTitle")}
        message={t("settings.logOutMessage")}
        confirmLabel={t("settings.logOut")}
        onConfirm={logOut}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
