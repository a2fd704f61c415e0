interface Content {
  readonly items: readonly { readonly str?: string }[]
}

/** What takes in a text piece by piece, and says when it has room for more. */
interface Sink {
  readonly desiredSize: number
  readonly ready: Promise<void>
  enqueue(content: Content, size: number): void
}

/** For a field that has a box for each letter: the library sees a space between any two of them. */
export function joinLetters(sink: Sink): Sink {
  return {
    get desiredSize() {
      return sink.desiredSize
    },
    get ready() {
      return sink.ready
    },
    enqueue(content, size) {
      const items = content.items.map(item =>
        item.str === undefined ? item : { ...item, str: item.str.replaceAll(' ', '') },
      )
      sink.enqueue({ ...content, items }, size)
    },
  }
}
