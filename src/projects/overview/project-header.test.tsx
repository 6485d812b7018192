/*
 * Checks that ProjectHeader keeps its tabs when the shared one is on screen but has no chats left.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";

import { projectRights } from "../project-rights";
import { ProjectHeader } from "./project-header";

test("from the shared chats of a project that became private there is a way back to one's own", () => {
  // The rights are computed from this private project, so the test covers projectRights together
  // with the header.
  const project = { id: "tides", name: "Tides", description: "", visibilityStatus: "PRIVATE" };
  const onTabChange = jest.fn();
  const press = () => {};
  render(
    <ProjectHeader
      project={project}
      rights={projectRights(project)}
      counts={{ my_threads: 2, shared_threads: 0 }}
      tab="SHARED_THREADS"
      fileCount={0}
      isReindexing={false}
      onTabChange={onTabChange}
      onEdit={press}
      onOpenDescription={press}
      onOpenFiles={press}
      onOpenMembers={press}
      onReindex={press}
    />,
  );
  // A tab's name is its label and count, here the two own chats.
  fireEvent.press(screen.getByRole("tab", { name: "Chats 2" }));
  expect(onTabChange).toHaveBeenCalledWith("MY_THREADS");
});
