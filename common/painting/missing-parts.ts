/** Names in the console what pages are shown without, each once. */
export class MissingParts {
  readonly #named = new Set<string>()

  /** `page` and `what` go into a sentence, such as "Page 3" and "shadows". */
  add(page: string, what: string): void {
    const news = `${page} is shown without some ${what}: it would take too long to draw.`
    if (this.#named.has(news)) return
    this.#named.add(news)
    console.warn(news)
  }
}
