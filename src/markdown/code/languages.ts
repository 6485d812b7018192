/**
 * Describes languages as data for the code reader: their words, comment marks, strings and a few
 * switches. Shared parts such as the C comments and the constants are defined once, and cFamily
 * and data build similar languages from them. The table lists the names by which a language can be
 * asked for, and findLanguage looks them up in a map made from it when the module loads. Markup
 * and diffs are only recognised by name here, since their readers need no word lists. Word lists
 * are split at white space, so they may span lines.
 */
const words = (list: string): ReadonlySet<string> => new Set(list.trim().split(/\s+/));

export type StringSyntax = {
  open: string;
  close: string;
  /** The string may span several lines. */
  isLong?: boolean;
  /** A backslash has no special meaning. */
  isRaw?: boolean;
};

export type Language = {
  /**
   * With `ignoresCase` the words must be in lower case here, because the reader converts a word
   * before it looks it up. The same holds for the constants.
   */
  keywords: ReadonlySet<string>;
  /**
   * Looked up after the keywords, so a word in both sets is a keyword.
   */
  constants: ReadonlySet<string>;
  ignoresCase?: boolean;
  /**
   * Words are tried before these marks, so a mark that begins with a letter would not be found.
   */
  lineComments: readonly string[];
  /**
   * Ends at the first closing text: comments within comments aren't counted, and a backslash
   * doesn't escape.
   */
  blockComment?: { open: string; close: string };
  /**
   * The first one whose opening text fits is used, so longer openings must precede shorter ones
   * that they begin with.
   */
  strings: readonly StringSyntax[];
  /** A word that begins with a capital letter is a type. */
  hasTypes?: boolean;
  /** A word before this character is a key. */
  keySeparator?: ":" | "=";
  /** The code may contain elements such as <View>. */
  hasTags?: boolean;
  /** Further characters that words may contain, beside letters and digits. */
  wordCharacters?: string;
};

const DOUBLE: StringSyntax = { open: '"', close: '"' };
const SINGLE: StringSyntax = { open: "'", close: "'" };
/**
 * To be listed before DOUBLE and SINGLE. Otherwise `"""Doc` would be read as the empty string `""`
 * and a new string that ends with the line.
 */
const TRIPLE: StringSyntax[] = [
  { open: '"""', close: '"""', isLong: true },
  { open: "'''", close: "'''", isLong: true },
];
/**
 * A `${…}` within it isn't read as code and keeps the string's colour.
 */
const TEMPLATE: StringSyntax = { open: "`", close: "`", isLong: true };

const C_COMMENTS = { lineComments: ["//"], blockComment: { open: "/*", close: "*/" } };
/**
 * The spellings of several languages in one set, so "nil" or "None" is coloured in each language
 * that uses it.
 */
const CONSTANTS = words("true false null nil None True False undefined NaN Infinity self this super");

/**
 * The dollar sign counts as a part of words, so "$item" is one word.
 */
const script: Language = {
  ...C_COMMENTS,
  keywords: words(`
    abstract as async await break case catch class const continue debugger declare default delete do else enum export
    extends finally for from function get if implements import in instanceof interface is keyof let namespace new of
    private protected public readonly return satisfies set static switch throw try type typeof var void while with yield
  `),
  constants: CONSTANTS,
  strings: [DOUBLE, SINGLE, TEMPLATE],
  hasTypes: true,
  hasTags: true,
  wordCharacters: "$",
};

/**
 * `keywords` is added to the shared ones, and a word named twice, as "extends" for Scala, does no
 * harm in a set. `extra` comes last and replaces whole fields: PHP has to repeat "//" beside its
 * "#", and Go lists its quotes anew. Of the triple quotes, just the double ones are included.
 */
const cFamily = (keywords: string, extra: Partial<Language> = {}): Language => ({
  ...C_COMMENTS,
  keywords: words(`
    break case catch class const continue default do else enum extends final finally for if import in interface new
    operator private protected public return static struct switch throw try void while ${keywords}
  `),
  constants: CONSTANTS,
  strings: [...TRIPLE.slice(0, 1), DOUBLE, SINGLE],
  hasTypes: true,
  ...extra,
});

/**
 * "self" gets its colour from the shared constants. A capitalised name is a type in "class User:",
 * but a function in "User()", where the bracket is checked first.
 */
const python: Language = {
  keywords: words(`
    and as assert async await break class continue def del elif else except finally for from global if import in is
    lambda match nonlocal not or pass raise return try while with yield
  `),
  constants: CONSTANTS,
  lineComments: ["#"],
  strings: [...TRIPLE, DOUBLE, SINGLE],
  hasTypes: true,
};

/**
 * A "#" within quotes, as in "#{name}", doesn't begin a comment, because the string is taken whole
 * before its characters are looked at.
 */
const ruby: Language = {
  keywords: words(`
    alias and begin break case class def defined do else elsif end ensure for if in module next not or redo rescue retry
    return then undef unless until when while yield require attr_accessor attr_reader
  `),
  constants: CONSTANTS,
  lineComments: ["#"],
  strings: [DOUBLE, SINGLE],
  hasTypes: true,
};

/**
 * Within single quotes a backslash is an ordinary character, so 'a\' is closed by its second
 * quote. The hyphen keeps a name like "for-each" one word, which would otherwise begin with a
 * keyword.
 */
const shell: Language = {
  keywords: words("if then else elif fi for in do done while until case esac function return export local source sudo"),
  constants: words("true false"),
  lineComments: ["#"],
  strings: [
    { ...DOUBLE, isLong: true },
    { ...SINGLE, isLong: true, isRaw: true },
  ],
  wordCharacters: "-",
};

/**
 * "SELECT" and "select" are both found, because the reader compares in lower case.
 */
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
  strings: [SINGLE, DOUBLE],
};

/**
 * For formats made of keys and values. Bare values stay plain unless they are constants or
 * numbers. The hyphen makes "max-age: 5" a single key. A quoted key is told from a value only
 * where the separator is a colon.
 */
const data = (keySeparator: ":" | "=", lineComments: string[]): Language => ({
  keywords: new Set(),
  constants: words("true false null yes no on off"),
  lineComments,
  strings: [DOUBLE, SINGLE],
  keySeparator,
  wordCharacters: "-",
});

const css: Language = {
  keywords: words(
    "@media @import @keyframes @font-face @supports @layer @theme @apply @use @include @mixin !important",
  ),
  constants: words("inherit initial unset none auto"),
  lineComments: [],
  blockComment: C_COMMENTS.blockComment,
  strings: [DOUBLE, SINGLE],
  keySeparator: ":",
  wordCharacters: "-@!",
};

/**
 * Names are separated by single spaces and must be in lower case, as findLanguage converts the
 * name it is asked for. If a name stood in two entries, the later one would win in the map.
 */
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
      { strings: [DOUBLE, SINGLE, { ...TEMPLATE, isRaw: true }] },
    ),
  ],
  [
    "rs rust",
    cFamily(
      `as async await crate dyn extern fn impl let loop match mod move mut pub ref trait type unsafe use where i32 i64
        u8 u32 u64 usize f64 bool str`,
      { strings: [{ ...DOUBLE, isLong: true }] },
    ),
  ],
  [
    "php",
    cFamily(
      `abstract and as echo elseif foreach function global implements include instanceof namespace or require trait use
        var array string int`,
      { lineComments: ["//", "#"], wordCharacters: "$" },
    ),
  ],
  [
    "dart",
    cFamily(`abstract as assert async await covariant dynamic export external factory get implements is late library mixin
      on part required set show sync typedef var with yield int double bool`),
  ],
  ["scala", cFamily("def extends given lazy match object override package sealed trait type val var with yield")],
];

/**
 * Gives each name its own entry, so "py" and "python3" lead to the same object.
 */
const BY_NAME = new Map(LANGUAGES.flatMap(([names, language]) => names.split(" ").map((name) => [name, language])));

/**
 * "TS" finds the entry of "ts". An unknown name gives undefined, for which the highlighter leaves
 * the code plain.
 */
export const findLanguage = (name: string): Language | undefined => BY_NAME.get(name.toLowerCase());

/**
 * Matches the whole name in any case. Vue and Svelte files are read as markup throughout, so the
 * script within their tags has no colours of its own.
 */
export const isMarkup = (name: string) => /^(?:html?|xml|svg|vue|svelte|xhtml|plist)$/i.test(name);

export const isDiff = (name: string) => /^(?:diff|patch)$/i.test(name);
