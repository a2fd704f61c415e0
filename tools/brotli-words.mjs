import { readFile } from 'node:fs/promises'
import { runInNewContext } from 'node:vm'

/** What the PDF library's worker has as text within its code: all words that the Brotli format knows, in two parts. */
export const wordsInCode =
  /(?<=unpackDictionaryData\(dictionaryData, )"(?:[^"\\]|\\.)*", "(?:[^"\\]|\\.)*"/

/** The same as a file that the worker can ask for (common/pdf-library/brotli-words.ts). */
export async function readBrotliWords(workerFile) {
  const [parts] = wordsInCode.exec(await readFile(workerFile, 'utf8'))
  return runInNewContext(`[${parts}]`).join('')
}
