/** Why an account is deleted, in the order in which the survey lists the reasons. */
export const DELETE_ACCOUNT_REASONS = [
  "bugs",
  "notFound",
  "responseSlow",
  "notUsingFrequently",
  "subscriptionExpensive",
  "others",
] as const;

export type DeleteAccountReason = (typeof DELETE_ACCOUNT_REASONS)[number];

/** Every event of the app with its parameters: a list holds the allowed values, "?" marks an optional parameter. */
export const EVENTS = {
  login: { method: ["email", "google"] },
  sign_up: { method: ["email", "google"] },
  request_password_change_email: {},
  sign_out: {},
  delete_account: { reason: DELETE_ACCOUNT_REASONS },
  generate_response: {
    chat_id: "text",
    is_edit: "flag",
    is_zephal_magic: "flag",
    is_new_chat: "flag",
    is_project: "flag",
    is_regenerate: "flag",
    model_id: "text?",
  },
  regenerate: {},
  copy_assistant_message: {},
  copy_user_message: {},
  edit_user_message: {},
  download_markdown_image: {},
  download_markdown_video: {},
  chat_feedback_thumbs_up: {},
  chat_feedback_thumbs_down: {},
  chat_feedback_modal_submit: { sentiment: ["negative", "positive"] },
  prompt_input_speech: {},
  open_file_selector: {},
  add_attachment: { count: "number", source: ["camera", "files", "photos"] },
  open_model_selection_menu: {},
  select_model: { is_paid: "flag", model_id: "text" },
  toggle_zephal_magic: { is_enabled: "flag" },
  chat_sponsored_card_link_external: {},
  chat_product_card_link_external: {},
  chat_service_card_link_external: {},
  chat_result_cards_previous_action: {},
  chat_result_cards_next_action: {},
  craft_click: {},
  craft_share_create: {},
  view_craft_code: {},
  view_craft_preview: {},
  copy_craft_window: {},
  show_sources: {},
  open_source_link: {},
  previous_chat_link: {},
  view_history: {},
  chat_share_create: {},
  language_switch: { language: "text" },
  toggle_theme: { theme: ["dark", "light", "system"] },
  talk_to_support: {},
  share_feedback: {},
  rate_app: {},
  share_app: {},
  privacy_policy_link: {},
  terms_link: {},
} as const;

/**
 * Turns the description of a parameter into the type of its value: a list becomes the union of its
 * texts, "flag" a boolean and "number" a number. What matches no branch is a string, which covers
 * both "text" and "text?", so a new kind needs a branch of its own.
 */
type ValueOf<Kind> = Kind extends readonly (infer Text)[]
  ? Text
  : Kind extends "flag"
    ? boolean
    : Kind extends "number"
      ? number
      : string;

/**
 * A mapped type can't make only some of its names optional, so two are joined: the first has the
 * required names, the second the optional ones. A name that is mapped to `never` is dropped. For
 * `generate_response` this gives `chat_id: string` and `model_id?: string`.
 */
type ParametersOf<Shape> = {
  [Name in keyof Shape as Shape[Name] extends `${string}?` ? never : Name]: ValueOf<Shape[Name]>;
} & {
  /**
   * The "?" is looked for at the end of a text, so a parameter with a list of values is never
   * optional.
   */
  [Name in keyof Shape as Shape[Name] extends `${string}?` ? Name : never]?: ValueOf<Shape[Name]>;
};

type Events = typeof EVENTS;

/** `{ name: "login", parameters: { method: "email" } }`, or the name alone for an event without parameters. */
export type AnalyticsEvent = {
  /**
   * An empty description has no keys, so `keyof` gives `never` and the event takes no parameters.
   * The index after the closing brace turns the map into a union, in which the name decides which
   * parameters are allowed.
   */
  [Name in keyof Events]: keyof Events[Name] extends never
    ? { name: Name; parameters?: undefined }
    : { name: Name; parameters: ParametersOf<Events[Name]> };
}[keyof Events];
