export { ProjectKnowledgeScreen as default } from "@/projects/files/knowledge-screens";
