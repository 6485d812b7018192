export { VaultFileScreen as default } from "@/projects/files/vault-screens";
