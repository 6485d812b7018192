import { IconButton, type IconButtonProps } from "../controls/icon-button";

/** A button in the header of a stack's screen, for its `headerLeft` and `headerRight`. Its icon ends 20 points from the edge. */
export const HeaderButton = (props: IconButtonProps) => (
  <IconButton variant="ghost" className="-mx-1" iconClassName="size-6" {...props} />
);
