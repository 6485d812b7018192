import { Text, type TextProps } from "./text";

export type FileNameProps = Pick<TextProps, "variant" | "tone" | "weight" | "className"> & { children: string };

/** A file's name on one line. Where it is too long it is cut in the middle, so that its type stays visible. */
export function FileName(props: FileNameProps) {
  return <Text numberOfLines={1} ellipsizeMode="middle" {...props} />;
}
