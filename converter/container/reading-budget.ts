/** ms between two reports */
const reportInterval = 1000

/** Elements that are read before the time is asked for again, which takes as long as reading some. */
const elementsInBetween = 100

/** What opening a part takes, however short it is, as a number of elements */
const elementsOfPart = 100

/** As many elements as this share of `elements` may go to what a file can be shown without. They come on top of these. */
const spareShare = 1 / 4

/** More than any real file has; reading as much takes some seconds. */
const ofFile = { unpacked: 1024 * 2 ** 20, text: 512 * 2 ** 20, elements: 5_000_000 }
const ofInnerFiles = { unpacked: 256 * 2 ** 20, text: 64 * 2 ** 20, elements: 300_000 }

/**
 * What reading one opened file may take over its whole life: a few packed kilobytes can name the same
 * gigabyte over and over. Whoever reads says so here, by which the page also knows that reading goes on.
 */
export class ReadingBudget {
  /** ms that may still go to finding out what is right in damaged archives. Real damage takes a fraction of it. */
  checkingTime = 500
  readonly #report: () => void
  /** bytes that may still be unpacked, pictures included */
  #unpacked: number
  /** bytes of text that may still be parsed */
  #text: number
  #elements: number
  /** elements that may still be added for what the file can be shown without */
  #spare: number
  #reportedAt = performance.now()
  /** since the time was asked for */
  #newElements = 0
  #inner: ReadingBudget | undefined

  constructor(report: () => void = () => {}, { unpacked, text, elements } = ofFile) {
    this.#report = report
    this.#unpacked = unpacked
    this.#text = text
    this.#elements = elements
    this.#spare = elements * spareShare
  }

  /** All files inside the file share it, with those inside them. */
  get inner(): ReadingBudget {
    if (!this.#inner) {
      this.#inner = new ReadingBudget(this.#report, ofInnerFiles)
      this.#inner.#inner = this.#inner
    }
    return this.#inner
  }

  /** Once something was refused, nothing more is worth the trouble of opening it. */
  get isSpent(): boolean {
    return this.#unpacked < 0 || this.#text < 0 || this.#elements < 0
  }

  unpack(size: number): void {
    this.#unpacked -= size
    if (this.#unpacked < 0) throw new Error('The file unpacks to too much.')
    this.goOn()
  }

  readText(size: number): void {
    this.#text -= size
    if (this.#text < 0) throw new Error('The file holds too much text.')
    this.addElements(elementsOfPart)
  }

  addElements(count: number): void {
    this.#elements -= count
    if (this.#elements < 0) throw new Error('The file has too many elements.')
    this.#countNew(count)
  }

  /** For what the file can be shown without. False when there would be too many: then none is counted. */
  affordElements(count: number): boolean {
    if (count > this.#spare) return false
    this.#spare -= count
    this.#countNew(count)
    return true
  }

  #countNew(count: number): void {
    this.#newElements += count
    if (this.#newElements < elementsInBetween) return
    this.#newElements = 0
    this.goOn()
  }

  /** Reports, once a second, that reading goes on. To be called every few seconds at least; more calls do no harm. */
  goOn(): void {
    const now = performance.now()
    if (now - this.#reportedAt < reportInterval) return
    this.#reportedAt = now
    this.#report()
  }
}
