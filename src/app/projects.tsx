export { ProjectsScreen as default } from "@/projects/list/projects-screen";
