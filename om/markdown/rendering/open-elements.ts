import { Parser } from 'htmlparser2'

/**
 * Follows the file's own markup, in which an element may open in one block and close in a later one:
 * a `<details>` around a list, a `<div align="center">` around headings.
 */
export class OpenElements {
  private depth = 0

  private readonly parser = new Parser({
    onopentagname: name => {
      if (name !== 'p') this.depth += 1
    },
    // Any block that follows closes a paragraph, whether the file says so or not.
    onclosetag: name => {
      if (name !== 'p') this.depth -= 1
    },
  })

  get isEmpty(): boolean {
    return this.depth === 0
  }

  follow(markup: string): void {
    this.parser.write(markup)
  }
}
