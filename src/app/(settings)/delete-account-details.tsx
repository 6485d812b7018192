export { DeleteAccountDetailsScreen as default } from "@/account/deletion/delete-account-details-screen";
