import type { XmlElement } from '../../xml/xml-element.ts'
import { childElement } from '../../xml/xml-element.ts'
import { type DrawingSource, findPart } from '../drawing-source.ts'
import { overrideTheme } from '../read-theme.ts'

/** A chart with what its own part of the file refers to. */
export interface ChartPart<Source extends DrawingSource = DrawingSource> {
  /** `c:chartSpace` */
  readonly space: XmlElement
  readonly source: Source
}

/** Charts that came from another file may have kept the colours and fonts that they had there. */
export function openChart<Source extends DrawingSource>(
  id: string | undefined,
  source: Source,
): ChartPart<Source> | undefined {
  const part = findPart(source, id)
  const space = part ? source.package.readXml(part) : undefined
  if (!part || !space) return undefined
  const relationships = source.package.relationshipsOf(part)
  const override = [...relationships.values()].find(
    ({ type, external }) => type === 'themeOverride' && !external,
  )
  const aliases = childElement(space, 'c:clrMapOvr')?.attributes
  return {
    space,
    source: {
      ...source,
      relationships,
      theme: overrideTheme(override && source.package.readXml(override.target), source.theme),
      ...(aliases && { aliases: new Map(Object.entries(aliases)) }),
    },
  }
}
