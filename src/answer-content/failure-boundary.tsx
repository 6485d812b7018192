import { Component, type ReactNode } from "react";

import { logger } from "@/utils/logger";

type FailureBoundaryProps = {
  /** What the children draw. They are tried again once it has changed. */
  content: unknown;
  children: ReactNode;
};

/** A view that fails to draw leaves its place empty, and all around it stays. */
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
