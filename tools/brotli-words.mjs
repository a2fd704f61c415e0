import { readFile } from 'node:fs/promises'
import { runInNewContext } from 'node:vm'

/** The dictionary of the Brotli format, which the PDF library's worker has in its code as two texts. */
export const wordsInCode =
  /(?<=unpackDictionaryData\(dictionaryData, )"(?:[^"\\]|\\.)*", "(?:[^"\\]|\\.)*"/

/** The dictionary as one text, for a file that the worker loads when needed (common/pdf-library/brotli-words.ts). */
export async function readBrotliWords(workerFile) {
  const [parts] = wordsInCode.exec(await readFile(workerFile, 'utf8'))
  return runInNewContext(`[${parts}]`).join('')
}
