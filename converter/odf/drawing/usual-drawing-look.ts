import type { OfficePackage } from '../../container/office-package.ts'
import { programOf } from '../program-of.ts'
import type { Properties } from '../properties.ts'

const makeLook = (line: string, fill: string): Properties =>
  new Map([
    ['svg:stroke-color', line],
    ['draw:fill-color', fill],
  ])

/** A property of ours, for files of programs that say "no-wrap" of shapes and break the lines of their texts all the same */
export const wrapsAll = 'shapes-wrap-all'
/** Another one, for files of programs that say the place of a list once more with its paragraphs */
export const repeatsIndents = 'paragraphs-repeat-indents'

/** Six hex digits: what newer programs paint shapes with that name no colours */
export const usualColors = { line: '3465a4', fill: '729fcf' } as const

const blue = makeLook(`#${usualColors.line}`, `#${usualColors.fill}`)
const black = makeLook('#000000', '#99ccff')
const grey = makeLook('#808080', '#cfe7f5')

/** The colours of drawings of which a file says nothing: those that its program gave them. */
export function usualDrawingLook(source: OfficePackage): Properties {
  const program = programOf(source)
  const version = /\bLibreOffice\/(\d+\.\d+)/.exec(program)?.[1]
  if (version) return Number(version) < 4.1 ? black : blue
  // Other programs of this family name the build that they were made from: "680m5" is version 2, "400m3" version 4.
  const build = /OpenOffice\.org_project\/(\d)/.exec(program)?.[1]
  if (build === '6') return new Map([...black, [wrapsAll, 'true'], [repeatsIndents, 'true']])
  if (build) return build === '4' ? grey : black
  return blue
}
