import { Component, type ReactNode } from "react";

import { logger } from "@/utils/logger";

type FailureBoundaryProps = {
  /** What the children show. Once it has changed, they are rendered again. */
  content: unknown;
  children: ReactNode;
};

/** Shows nothing in place of children that throw while they render. Without it the whole screen would fail. */
export class FailureBoundary extends Component<FailureBoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(failure: unknown) {
    logger.error(failure, "ERROR/CHAT/CONTENT_NOT_DRAWN");
  }

  override componentDidUpdate({ content }: FailureBoundaryProps) {
    if (this.state.hasFailed && content !== this.props.content) this.setState({ hasFailed: false });
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
