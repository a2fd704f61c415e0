export interface InlineDomValue<Data> {
  readonly el: Element
  readonly data: Data
}

export interface InlineDomIteratorOptions {
  /** start at the end */
  readonly reversed?: boolean
}

/** Walks those children of a container that somebody has data for. The engine only goes forwards, apps also backwards. */
export class InlineDomIterator<Data> {
  readonly #container: Element
  readonly #getData: (element: Element) => Data | null | undefined
  #value: InlineDomValue<Data> | undefined

  constructor(
    container: Element,
    getData: (element: Element) => Data | null | undefined,
    { reversed = false }: InlineDomIteratorOptions = {},
  ) {
    this.#container = container
    this.#getData = getData
    const first = reversed ? container.lastElementChild : container.firstElementChild
    this.#value = this.#findFrom(first, reversed)
  }

  getContainer(): Element {
    return this.#container
  }

  /** Nothing before the first, after the last and once the walk was ended. */
  getValue(): InlineDomValue<Data> | undefined {
    return this.#value
  }

  peek(backwards = false): InlineDomValue<Data> | undefined {
    const el = this.#value?.el
    if (!el) return undefined
    return this.#findFrom(backwards ? el.previousElementSibling : el.nextElementSibling, backwards)
  }

  peekPrev(): InlineDomValue<Data> | undefined {
    return this.peek(true)
  }

  peekNext(): InlineDomValue<Data> | undefined {
    return this.peek()
  }

  /** Moves on, unlike `peek`. */
  iterate(backwards = false): InlineDomValue<Data> | undefined {
    this.#value = this.peek(backwards)
    return this.#value
  }

  prev(): InlineDomValue<Data> | undefined {
    return this.iterate(true)
  }

  next(): InlineDomValue<Data> | undefined {
    return this.iterate()
  }

  end(): void {
    this.#value = undefined
  }

  #findFrom(start: Element | null, backwards: boolean): InlineDomValue<Data> | undefined {
    let el = start
    while (el) {
      const data = this.#getData(el)
      if (data) return { el, data }
      el = backwards ? el.previousElementSibling : el.nextElementSibling
    }
    return undefined
  }
}
