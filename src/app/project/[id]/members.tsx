export { ProjectMembersScreen as default } from "@/projects/people/project-members-screen";
