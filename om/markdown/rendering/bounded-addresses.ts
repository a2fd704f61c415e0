import type { Renderer, Tokens } from 'marked'

/** Characters of addresses that a text may have beyond its own length */
const mostRepeated = 1_000_000

/**
 * A text can name one long address any number of times by a reference. Links and pictures beyond the bound are left with
 * their words.
 */
export function boundAddresses(renderer: Renderer, textLength: number): void {
  let left = textLength + mostRepeated
  const hasRoom = ({ href, title }: Tokens.Link | Tokens.Image): boolean => {
    left -= href.length + (title?.length ?? 0)
    return left >= 0
  }
  const { link, image } = renderer
  renderer.link = function (token) {
    return hasRoom(token) ? link.call(this, token) : this.parser.parseInline(token.tokens)
  }
  renderer.image = function (token) {
    return hasRoom(token) ? image.call(this, token) : this.text({ ...token, type: 'text' })
  }
}
