export { CraftScreen as default } from "@/answer-content/crafts/craft-screen";
