import {
  getV2ProjectsId,
  postV1ProjectsConvertChat,
  postV1ProjectsCreate,
  postV1ProjectsGenerateChatConversionMetadata,
  postV1ProjectsUpdate,
} from "./operations";
import type { Project, ProjectSuggestion } from "./records";
import { LONG_REQUEST } from "./send-as-user";

export const PROJECT_FIELD_LIMITS = { name: 100, description: 500, systemPrompt: 2500 } as const;
const MIN_LENGTH = 4;

export type ProjectDetails = {
  name: string;
  description: string;
  /** Custom instructions. */
  systemPrompt?: string;
  symbol?: string;
};

/** Each value is the last part of a text's key: `projects.validation.tooShort`. */
export type ProjectDetailErrors = {
  name?: "nameRequired" | "tooShort" | "nameTooLong";
  description?: "descriptionRequired" | "tooShort" | "descriptionTooLong";
  systemPrompt?: "instructionsTooLong";
};

/** Ignores spaces around the texts. */
export function validateProjectDetails({ name, description, systemPrompt }: ProjectDetails): ProjectDetailErrors {
  const limits = PROJECT_FIELD_LIMITS;
  return {
    name: requiredTextError(name, limits.name, "nameRequired", "nameTooLong"),
    description: requiredTextError(description, limits.description, "descriptionRequired", "descriptionTooLong"),
    systemPrompt: (systemPrompt ?? "").trim().length > limits.systemPrompt ? "instructionsTooLong" : undefined,
  };
}

function requiredTextError<Required, TooLong>(text: string, maxLength: number, required: Required, tooLong: TooLong) {
  const { length } = text.trim();
  if (length === 0) return required;
  if (length < MIN_LENGTH) return "tooShort";
  return length > maxLength ? tooLong : undefined;
}

export const hasProjectDetailErrors = (errors: ProjectDetailErrors): boolean =>
  Boolean(errors.name ?? errors.description ?? errors.systemPrompt);

/** Empty instructions are sent too, because that removes them. Undefined ones are left out. */
const bodyOf = ({ name, description, symbol, systemPrompt }: ProjectDetails) => ({
  description: description.trim(),
  name: name.trim(),
  symbol,
  systemPrompt: systemPrompt?.trim(),
});

export async function createProject(details: ProjectDetails): Promise<Project> {
  const { data } = await postV1ProjectsCreate({ body: bodyOf(details), throwOnError: true });
  return data.data;
}

/** Tells whether the user has made a project with these texts. Another member's may have the same name. */
export const isMadeWith =
  ({ name = "", description = "" }: Partial<ProjectDetails>) =>
  (project: Project): boolean =>
    project.userRole === "OWNER" && project.name === name.trim() && (project.description ?? "") === description.trim();

/** The server replaces all details at once, so the unchanged ones are loaded first: others may have changed them. */
export async function updateProjectDetails({
  id,
  ...changed
}: Partial<ProjectDetails> & { id: string }): Promise<Project> {
  const { data: current } = await getV2ProjectsId({ path: { id }, throwOnError: true });
  const { name = "", description = "", symbol, systemPrompt } = current.data.project;
  const details = { name, description, symbol, systemPrompt, ...changed };
  const { data } = await postV1ProjectsUpdate({ body: { ...bodyOf(details), id }, throwOnError: true });
  return data.data.project;
}

/** Suggests a name and a description for a project made of a chat. */
export async function suggestProjectFromChat(
  sourceChatId: string,
  activeMessageId: string,
): Promise<ProjectSuggestion> {
  const { data } = await postV1ProjectsGenerateChatConversionMetadata({
    body: { activeMessageId, sourceChatId },
    ...LONG_REQUEST,
    throwOnError: true,
  });
  return data.data;
}

export async function convertChatToProject(details: ProjectDetails & { sourceChatId: string }): Promise<Project> {
  const { data } = await postV1ProjectsConvertChat({
    body: { ...bodyOf(details), sourceChatId: details.sourceChatId },
    ...LONG_REQUEST,
    throwOnError: true,
  });
  return data.data.project;
}
