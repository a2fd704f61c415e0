import type {
  ArgumentDescription,
  DescriptionNote,
  FunctionCategory,
  FunctionDescription,
  FunctionDescriptions,
} from './function-description.ts'

/*
 * Descriptions are written much as people read them. First come the arguments that several functions have, then the
 * functions, each with arguments, notes and examples of its own:
 *
 *   number: The number.                         what an argument is, for all functions below
 *
 *   ROUND(number, [digits]): Rounds a number.   [digits] may be left out
 *     digits: How many there are.               for this function alone
 *     ! A paragraph about it.
 *     - An item of a list.
 *     | A row of | a table |
 *     = ROUND(2.5) → 3                          a formula and its result
 *     = ROUND(B2) | The number in B2, rounded.  or what it gives in words
 *
 *   CONCAT(text1, [text2...]) since 3.5: Joins texts.
 *
 * text2 may come any number of times there, and 3.5 is the first version of the product that has the function.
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
  const notes: DescriptionNote[] = []
  let list: string[] | undefined
  let table: [string, string | number][] | undefined
  for (const line of lines) {
    const [sign, content] = [line.slice(2, 3), line.slice(4)]
    if (sign !== '-') list = undefined
    if (sign !== '|') table = undefined
    if (sign === '!') notes.push(content)
    if (sign === '-') {
      if (!list) {
        list = []
        notes.push(list)
      }
      list.push(content)
    }
    if (sign === '|') {
      if (!table) {
        table = []
        notes.push(table)
      }
      const [name = '', value = ''] = content.replace(/ \|$/, '').split(' | ')
      table.push([name, Number(value) || value])
    }
  }
  return notes
}
