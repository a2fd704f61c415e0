import type { OfficePackage } from './container/office-package.ts'
import { contentTypesPart } from './container/part-name.ts'

/**
 * The part that names the program which wrote the file. Our readers of other formats add one where the direction of each run
 * counts, see `ordersByRuns`.
 */
export const programPart = 'docProps/app.xml'

/**
 * Whether the program that wrote a file lays out each run in the direction that the run itself has. Online editors go
 * by the letters alone. They are recognised by having the part `settings`, as all programs do, without naming a
 * program. Files made of other formats have no list of content types, and count only if they name a program.
 */
export function ordersByRuns(file: OfficePackage, settings: string | undefined): boolean {
  if (file.has(programPart)) return true
  return file.has(contentTypesPart) && !(settings && file.has(settings))
}
