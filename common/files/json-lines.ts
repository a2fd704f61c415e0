/*
 * A document or a workbook as JSON text. It may take a hundred megabytes, which nobody can write or read in
 * one go without a pause that is felt. So what is long in it stands in lines: one that opens it, some with
 * members, and one that closes it.
 *
 *     {
 *     "index":{…},"rowCount":3
 *     ,"cells":{
 *     "0":{…},"1":{…}
 *     ,"2":{…}
 *     }
 *     }
 *
 * For anybody else it is JSON like any other: the strings in it hold no line ends.
 */

type Container = Record<string, unknown> | unknown[]

/** Characters, which take a millisecond to read */
const lineLength = 50_000
/** Of so many, nearly all are short. To write those at once is faster than to measure them first. */
const manyMembers = 100

/** Gives the text in pieces. */
export function* writeJsonLines(value: unknown): Generator<string> {
  if (!isLong(value)) {
    yield `${JSON.stringify(value)}\n`
    return
  }
  yield Array.isArray(value) ? '[\n' : '{\n'
  const hasMany = Object.keys(value).length > manyMembers
  let line = ''
  let comma = ''
  for (const [name, member] of listMembers(value)) {
    const text = hasMany || !isLong(member) ? JSON.stringify(member) : undefined
    if (text === undefined || (text.length > lineLength && isLong(member))) {
      if (line) yield `${line}\n`
      line = ''
      yield comma + name
      yield* writeJsonLines(member)
    } else {
      line += comma + name + text
      if (line.length > lineLength) {
        yield `${line}\n`
        line = ''
      }
    }
    comma = ','
  }
  if (line) yield `${line}\n`
  yield Array.isArray(value) ? ']\n' : '}\n'
}

/** Each with what stands before it. */
function* listMembers(container: Container): Generator<[name: string, member: unknown]> {
  if (Array.isArray(container)) {
    for (const member of container) yield ['', member ?? null]
    return
  }
  for (const key of Object.keys(container)) {
    const member = container[key]
    if (member !== undefined) yield [`${JSON.stringify(key)}:`, member]
  }
}

function isLong(value: unknown): value is Container {
  return typeof value === 'object' && value !== null && roomAfter(value, lineLength) < 0
}

/** Characters: about as many as a number or `true` takes, and as the signs around a key, as in `"key":1,` */
const shortLength = 4

/** About how many characters of `room` a value leaves free. Once it is less than none, nobody counts on. */
function roomAfter(value: unknown, room: number): number {
  if (typeof value === 'string') return room - value.length
  if (typeof value !== 'object' || value === null) return room - shortLength
  let left = room
  if (Array.isArray(value)) {
    for (let at = 0; at < value.length && left >= 0; at++) left = roomAfter(value[at], left - 1)
    return left
  }
  for (const key in value) {
    left = roomAfter((value as Record<string, unknown>)[key], left - key.length - shortLength)
    if (left < 0) break
  }
  return left
}

const lineEnd = 0x0a

/** Bytes that are read and parsed in less than a frame. */
const pieceSize = 500_000

/**
 * Reads such a text without holding up the page, and any other JSON text that is one line; `onLine` hears each
 * line. Undefined once nobody wants it any more.
 */
export async function readJsonLines(
  text: Blob,
  isWanted: () => boolean,
  onLine?: (line: string) => void,
): Promise<unknown> {
  const builder = new ValueBuilder()
  for await (const lines of readLines(text)) {
    if (!isWanted()) return undefined
    for (const line of lines) {
      onLine?.(line)
      builder.add(line)
    }
  }
  return builder.value
}

/** Makes a value of its lines. */
class ValueBuilder {
  /** The containers that are still open, each in the one before. The first holds the value itself. */
  readonly #open: Container[] = [[]]

  /** Throws while there is none, or more than one. */
  get value(): unknown {
    const [values] = this.#open
    const isWhole = this.#open.length === 1 && Array.isArray(values) && values.length === 1
    if (!isWhole) throw new SyntaxError('The JSON is cut.')
    return values[0]
  }

  add(line: string): void {
    const members = line.slice(line.startsWith(',') ? 1 : 0, line.endsWith('\n') ? -1 : undefined)
    // Only the start of a container ends with an opening bracket: a string ends with its quote.
    if (members === '}' || members === ']') this.#open.pop()
    else if (members.endsWith('{')) this.#openContainer(members, '}')
    else if (members.endsWith('[')) this.#openContainer(members, ']')
    else this.#addMembers(members)
  }

  #openContainer(start: string, end: string): void {
    const [container] = Object.values(this.#addMembers(start + end))
    this.#open.push(container as Container)
  }

  /** To the innermost open container. Gives these members alone. */
  #addMembers(text: string): Container {
    const around = this.#open.at(-1)
    if (!around) throw new SyntaxError('The JSON goes on after its end.')
    if (Array.isArray(around)) {
      const members: unknown[] = JSON.parse(`[${text}]`)
      for (const member of members) around.push(member)
      return members
    }
    const members: Record<string, unknown> = JSON.parse(`{${text}}`)
    // Only an assignment gives the key "__proto__" a meaning.
    if (!Object.hasOwn(members, '__proto__')) Object.assign(around, members)
    else Object.defineProperties(around, Object.getOwnPropertyDescriptors(members))
    return members
  }
}

/** Gives some lines at a time, each with its end. */
async function* readLines(text: Blob): AsyncGenerator<Iterable<string>> {
  let size = pieceSize
  for (let from = 0; from < text.size; ) {
    const bytes = new Uint8Array(await text.slice(from, from + size).arrayBuffer())
    const isLast = from + size >= text.size
    const end = isLast ? bytes.length : bytes.lastIndexOf(lineEnd) + 1
    if (end > 0) yield cutLines(bytes.subarray(0, end))
    from += end
    size = end > 0 ? pieceSize : size * 2
  }
}

function* cutLines(bytes: Uint8Array): Generator<string> {
  for (let from = 0; from < bytes.length; ) {
    const end = bytes.indexOf(lineEnd, from) + 1 || bytes.length
    yield new TextDecoder().decode(bytes.subarray(from, end))
    from = end
  }
}
