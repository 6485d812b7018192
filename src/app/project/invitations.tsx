export { ProjectInvitationsScreen as default } from "@/projects/people/project-invitations-screen";
