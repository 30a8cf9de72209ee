import { Marked, Renderer } from 'marked'

const markdown = new Marked({
  renderer: {
    // The page around the text has the one heading of level one.
    heading(token) {
      return Renderer.prototype.heading.call(this, { ...token, depth: token.depth + 1 })
    },
    link(token) {
      // The "name@1.2.3" of a module and the "git@host" of its repository are no mail addresses.
      const isGuessedMail = token.href.startsWith('mailto:') && token.raw === token.text
      if (isGuessedMail) return this.parser.parseInline(token.tokens)
      const link = Renderer.prototype.link.call(this, token)
      return link.replace(/^<a /, '<a target="_blank" rel="noreferrer" ')
    },
  },
})

/** Markup in the text passes unchanged: this is for the texts that ship with the program only. */
export function renderMarkdown(text: string): string {
  return markdown.parse(text, { async: false })
}
