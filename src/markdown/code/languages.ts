const words = (list: string): ReadonlySet<string> => new Set(list.trim().split(/\s+/));

export type Quote = {
  open: string;
  close: string;
  /** The string may go on over the end of its line. */
  isLong?: boolean;
  /** A backslash is a sign like any other. */
  isRaw?: boolean;
};

export type Language = {
  keywords: ReadonlySet<string>;
  constants: ReadonlySet<string>;
  ignoresCase?: boolean;
  lineComments: readonly string[];
  blockComment?: { open: string; close: string };
  quotes: readonly Quote[];
  /** A word with a capital letter names a type. */
  hasTypes?: boolean;
  /** Words before this sign name a property at the start of a line. */
  keySign?: ":" | "=";
  /** Elements such as <View> stand between the code. */
  hasTags?: boolean;
  /** Characters that belong to words beside letters and digits. */
  wordSigns?: string;
};

const DOUBLE: Quote = { open: '"', close: '"' };
const SINGLE: Quote = { open: "'", close: "'" };
const TRIPLE: Quote[] = [
  { open: '"""', close: '"""', isLong: true },
  { open: "'''", close: "'''", isLong: true },
];
const TEMPLATE: Quote = { open: "`", close: "`", isLong: true };

const C_COMMENTS = { lineComments: ["//"], blockComment: { open: "/*", close: "*/" } };
const CONSTANTS = words("true false null nil None True False undefined NaN Infinity self this super");

const script: Language = {
  ...C_COMMENTS,
  keywords: words(`
    abstract as async await break case catch class const continue debugger declare default delete do else enum export
    extends finally for from function get if implements import in instanceof interface is keyof let namespace new of
    private protected public readonly return satisfies set static switch throw try type typeof var void while with yield
  `),
  constants: CONSTANTS,
  quotes: [DOUBLE, SINGLE, TEMPLATE],
  hasTypes: true,
  hasTags: true,
  wordSigns: "$",
};

const cFamily = (keywords: string, extra: Partial<Language> = {}): Language => ({
  ...C_COMMENTS,
  keywords: words(`
    break case catch class const continue default do else enum extends final finally for if import in interface new
    operator private protected public return static struct switch throw try void while ${keywords}
  `),
  constants: CONSTANTS,
  quotes: [...TRIPLE.slice(0, 1), DOUBLE, SINGLE],
  hasTypes: true,
  ...extra,
});

const python: Language = {
  keywords: words(`
    and as assert async await break class continue def del elif else except finally for from global if import in is
    lambda match nonlocal not or pass raise return try while with yield
  `),
  constants: CONSTANTS,
  lineComments: ["#"],
  quotes: [...TRIPLE, DOUBLE, SINGLE],
  hasTypes: true,
};

const ruby: Language = {
  keywords: words(`
    alias and begin break case class def defined do else elsif end ensure for if in module next not or redo rescue retry
    return then undef unless until when while yield require attr_accessor attr_reader
  `),
  constants: CONSTANTS,
  lineComments: ["#"],
  quotes: [DOUBLE, SINGLE],
  hasTypes: true,
};

const shell: Language = {
  keywords: words("if then else elif fi for in do done while until case esac function return export local source sudo"),
  constants: words("true false"),
  lineComments: ["#"],
  quotes: [
    { ...DOUBLE, isLong: true },
    { ...SINGLE, isLong: true, isRaw: true },
  ],
  wordSigns: "-",
};

const sql: Language = {
  keywords: words(`
    add all alter and as asc begin between by case check column commit constraint create cross database default delete
    desc distinct drop else end exists foreign from full group having if in index inner insert into is join key left
    like limit not offset on or order outer primary references returning right rollback select set table then union
    unique update using values view when where with
  `),
  constants: words("true false null"),
  ignoresCase: true,
  lineComments: ["--"],
  blockComment: C_COMMENTS.blockComment,
  quotes: [SINGLE, DOUBLE],
};

const data = (keySign: ":" | "=", lineComments: string[]): Language => ({
  keywords: new Set(),
  constants: words("true false null yes no on off"),
  lineComments,
  quotes: [DOUBLE, SINGLE],
  keySign,
  wordSigns: "-",
});

const css: Language = {
  keywords: words(
    "@media @import @keyframes @font-face @supports @layer @theme @apply @use @include @mixin !important",
  ),
  constants: words("inherit initial unset none auto"),
  lineComments: [],
  blockComment: C_COMMENTS.blockComment,
  quotes: [DOUBLE, SINGLE],
  keySign: ":",
  wordSigns: "-@!",
};

const LANGUAGES: [names: string, language: Language][] = [
  ["js javascript jsx ts typescript tsx mjs cjs node", script],
  ["py python python3", python],
  ["rb ruby", ruby],
  ["sh bash zsh shell console dockerfile makefile powershell ps1", shell],
  ["sql mysql postgresql postgres sqlite", sql],
  ["json jsonc json5", { ...data(":", ["//"]), blockComment: C_COMMENTS.blockComment }],
  ["yaml yml", data(":", ["#"])],
  ["toml ini env properties", data("=", ["#", ";"])],
  ["css scss less", css],
  [
    "java",
    cFamily(`abstract assert boolean byte char double float implements instanceof int long native package record sealed
      short synchronized throws transient var volatile yield`),
  ],
  [
    "kotlin kt kts",
    cFamily(`as by companion constructor data fun init inline internal is lateinit object open out override package
      sealed suspend typealias val var when where`),
  ],
  [
    "swift",
    cFamily(`actor any associatedtype async await defer deinit extension fileprivate func guard init inout internal is
      lazy let mutating nonisolated open override protocol repeat rethrows some subscript throws typealias var weak where`),
  ],
  [
    "c cpp c++ cc h hpp objective-c objc",
    cFamily(`auto bool char constexpr delete double explicit extern float friend goto inline int long namespace noexcept
      override register short signed sizeof template typedef typename union unsigned using virtual volatile include
      define ifdef ifndef endif`),
  ],
  [
    "cs csharp c#",
    cFamily(`abstract as async await base bool byte char decimal delegate double event explicit float foreach get int
      internal is lock long namespace object out override params readonly record ref sealed set string using var virtual
      where yield`),
  ],
  [
    "go golang",
    cFamily(
      `chan defer fallthrough func go goto map package range select type var string int int64 bool byte error float64 any`,
      { quotes: [DOUBLE, SINGLE, { ...TEMPLATE, isRaw: true }] },
    ),
  ],
  [
    "rs rust",
    cFamily(
      `as async await crate dyn extern fn impl let loop match mod move mut pub ref trait type unsafe use where i32 i64
        u8 u32 u64 usize f64 bool str`,
      { quotes: [{ ...DOUBLE, isLong: true }] },
    ),
  ],
  [
    "php",
    cFamily(
      `abstract and as echo elseif foreach function global implements include instanceof namespace or require trait use
        var array string int`,
      { lineComments: ["//", "#"], wordSigns: "$" },
    ),
  ],
  [
    "dart",
    cFamily(`abstract as assert async await covariant dynamic export external factory get implements is late library mixin
      on part required set show sync typedef var with yield int double bool`),
  ],
  ["scala", cFamily("def extends given lazy match object override package sealed trait type val var with yield")],
];

const BY_NAME = new Map(LANGUAGES.flatMap(([names, language]) => names.split(" ").map((name) => [name, language])));

export const findLanguage = (name: string): Language | undefined => BY_NAME.get(name.toLowerCase());

export const isMarkup = (name: string) => /^(?:html?|xml|svg|vue|svelte|xhtml|plist)$/i.test(name);

export const isDiff = (name: string) => /^(?:diff|patch)$/i.test(name);
