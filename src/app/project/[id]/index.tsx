export { ProjectScreen as default } from "@/projects/overview/project-screen";
