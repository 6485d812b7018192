export { VaultScreen as default } from "@/projects/files/vault-screens";
