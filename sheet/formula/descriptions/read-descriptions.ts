import type {
  ArgumentDescription,
  DescriptionNote,
  FunctionCategory,
  FunctionDescription,
  FunctionDescriptions,
} from './function-description.ts'

/*
 * Descriptions are written as people read them:
 *
 *   number: The number.                         what an argument is, for all functions below
 *
 *   ROUND(number, [digits]): Rounds a number.   "[…]" may be left out, "…..." comes again and again
 *     digits: How many there are.               for this function alone
 *     ! A paragraph about it.
 *     - An item of a list.
 *     | A row of | a table |
 *     = ROUND(2.5) → 3                          a formula and its result
 *     = ROUND(B2) | The number in B2, rounded.  or what it gives in words
 */

const argumentPattern = /^\s*([a-z]\w*): (.+)$/
const functionPattern = /^([A-Z][A-Z\d.]*)\((.*?)\)(?: since ([\d.]+))?: (.+)$/
const examplePattern = /^ {2}= (.+?) (→|\|) (.+)$/

type Words = ReadonlyMap<string, string>

export function readDescriptions(text: string, category: FunctionCategory): FunctionDescriptions {
  const [general = '', ...blocks] = text.trim().split(/\n+(?=[A-Z])/)
  const sharedWords = readWords(general.split('\n'))
  return new Map(
    blocks.map(block => {
      const [head = '', ...lines] = block.split('\n')
      const [, name, signature, version, description] = functionPattern.exec(head) ?? []
      if (!name || !description) throw new Error(`This describes no function: ${head}`)
      const names = signature ? signature.split(', ') : []
      const notes = readNotes(lines)
      const words = new Map([...sharedWords, ...readWords(lines)])
      const record: FunctionDescription = {
        description,
        arguments: names.map(one => readArgument(one, words)),
        variadic: names.filter(one => one.includes('...')).length as 0 | 1 | 2,
        ...(notes.length > 0 && { notes }),
        ...(version && { min_version: version }),
        category,
        example: lines.flatMap(readExample),
      }
      return [name, record]
    }),
  )
}

function readWords(lines: readonly string[]): Words {
  return new Map(
    lines.flatMap((line): [string, string][] => {
      const [, name, description] = argumentPattern.exec(line) ?? []
      return name && description ? [[name, description]] : []
    }),
  )
}

function readArgument(written: string, words: Words): ArgumentDescription {
  const name = written.replace(/[[\].]/g, '')
  const description = words.get(name)
  if (!description) throw new Error(`Nothing says what the argument "${name}" is.`)
  return { name, description, ...(written.startsWith('[') && { required: false }) }
}

function readExample(line: string): FunctionDescription['example'] {
  const [, formula, sign, result] = examplePattern.exec(line) ?? []
  if (!formula || !result) return []
  return [{ formula, description: sign === '→' ? `Gives ${result}` : result }]
}

/** Items that follow each other are one list, and rows one table. */
function readNotes(lines: readonly string[]): readonly DescriptionNote[] {
  const notes: (string | string[] | [string, string | number][])[] = []
  let former = ''
  for (const line of lines) {
    const [sign = '', content = ''] = [line.slice(2, 3), line.slice(4)]
    const last = sign === former ? notes.at(-1) : undefined
    if (sign === '!') notes.push(content)
    if (sign === '-') {
      if (last) (last as string[]).push(content)
      else notes.push([content])
    }
    if (sign === '|') {
      const [name = '', value = ''] = content.replace(/ \|$/, '').split(' | ')
      const row: [string, string | number] = [name, Number(value) || value]
      if (last) (last as [string, string | number][]).push(row)
      else notes.push([row])
    }
    former = sign
  }
  return notes
}
