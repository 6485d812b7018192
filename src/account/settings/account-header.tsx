import { View } from "react-native";

import { Row } from "@/design/lists/row";
import { Section } from "@/design/lists/section";
import { Text } from "@/design/text/text";

import { AccountMark } from "../account-avatar";
import { useAccountIdentity, useUserField } from "../account-identity";

/** Who is signed in; it leads to the profile. */
export function AccountHeader() {
  const { name } = useAccountIdentity();
  const email = useUserField("email");
  return (
    <Section>
      <Row href="/(settings)/profile">
        <AccountMark size={48} variant="disc" />
        <View className="min-w-0 flex-1 py-3.5">
          <Text variant="body" weight="medium" tone="default" numberOfLines={1}>
            {name}
          </Text>
          {email !== "" && email !== name && (
            <Text variant="subhead" tone="muted" numberOfLines={1}>
              {email}
            </Text>
          )}
        </View>
      </Row>
    </Section>
  );
}
