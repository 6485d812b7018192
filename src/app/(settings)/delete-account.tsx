export { DeleteAccountScreen as default } from "@/account/deletion/delete-account-screen";
