import { raw } from "hono/html";
import { Marked } from "marked";

import { escapeHtml } from "./escape-html.ts";

const isWebAddress = (address: string) => /^https?:\/\//i.test(address);

/** Shared pages are public, so tags in an answer must not run as HTML, and links only lead to web addresses. */
const marked = new Marked({
  renderer: {
    html: ({ text }) => escapeHtml(text),
    link({ href, tokens }) {
      const label = this.parser.parseInline(tokens);
      return isWebAddress(href) ? `<a href="${escapeHtml(href)}" rel="noopener">${label}</a>` : label;
    },
    image: ({ href, text }) =>
      isWebAddress(href) ? `<img src="${escapeHtml(href)}" alt="${escapeHtml(text)}">` : escapeHtml(text),
  },
});

export const markdown = (text: string) =>
  raw(
    marked.parse(
      text
        .replace(/<craftcontent[^>]*title="([^"]*)"[^>]*>[^]*?(<\/craftcontent>|$)/gi, "*$1*")
        .replace(/<\/?video[^>]*>/gi, "")
        .replace(/\s*\[citation:[^\]]*\]/gi, ""),
      { async: false },
    ),
  );
