import { readAtOnce } from '../waiting/read-at-once.ts'

/**
 * Gives the words that the PDF library's decoder for Brotli knows. They were a sixth of its worker, and hardly a file needs
 * them. `folder` is where the library's own files are.
 */
export const brotliWords = (folder: string): string => readAtOnce(`${folder}brotli-words.txt`)
