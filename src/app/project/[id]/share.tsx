export { ProjectShareScreen as default } from "@/projects/sharing/project-share-screen";
