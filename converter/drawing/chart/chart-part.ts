import { findRelated } from '../../container/find-related.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import { overrideTheme } from '../read-theme.ts'
import type { Theme } from '../theme.ts'
import { countFrom1900 } from './count-from-1900.ts'

/** A chart with what its own part of the file refers to. */
export interface ChartPart<Source extends DrawingSource = DrawingSource> {
  /** `c:chartSpace` */
  readonly space: XmlElement
  readonly source: Source
}

/** What a chart's part says, as long as the theme around it is the same. */
interface ReadPart {
  readonly part: string
  readonly around: Theme
  readonly space: XmlElement
  readonly own: Pick<DrawingSource, 'relationships' | 'theme' | 'aliases'>
}

/** The last one of each file: a document may show the same chart over and over. */
const lastParts = new WeakMap<OfficePackage, ReadPart>()

/** Charts that came from another file may have kept the colours and fonts that they had there. */
export function openChart<Source extends DrawingSource>(
  id: string | undefined,
  source: Source,
): ChartPart<Source> | undefined {
  const part = findPart(source, id)
  const last = lastParts.get(source.package)
  const isKnown = last?.part === part && last?.around === source.theme
  const read = isKnown ? last : part ? readPart(part, source) : undefined
  if (!read) return undefined
  lastParts.set(source.package, read)
  return { space: read.space, source: { ...source, ...read.own } }
}

function readPart(part: string, source: DrawingSource): ReadPart | undefined {
  const stored = source.package.readXml(part)
  if (!stored) return undefined
  const space = countFrom1900(stored)
  const relationships = source.package.relationshipsOf(part)
  const override = findRelated(relationships, 'themeOverride')
  const aliases = childElement(space, 'c:clrMapOvr')?.attributes
  const own = {
    relationships,
    theme: overrideTheme(
      override === undefined ? undefined : source.package.readXml(override),
      source.theme,
    ),
    ...(aliases && { aliases: new Map(Object.entries(aliases)) }),
  }
  return { part, around: source.theme, space, own }
}
