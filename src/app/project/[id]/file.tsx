export { ProjectFileScreen as default } from "@/projects/files/knowledge-screens";
