/*
 * Works out how wide and how high the marker of a list paragraph is, so that its first line can
 * leave room for it. `next` finds the levels of the paragraph's list, counts the item, fills in
 * the marker's text, and has a line breaker measure that text as one line. The counts live in the
 * instance, by list id. So each text needs an instance of its own, and `next` has to be called
 * once for each paragraph, in their order.
 */
import { isRecord } from '#common/is-record.ts'
import { markerIndent, markerPadding, markerSpace } from '#common/text/engine-measures.ts'
import type { TextItem } from '#common/text/lines/inline-items.ts'
import { markerLineBox } from '#common/text/lines/line-box.ts'
import type { LineBoxMetrics } from '#common/text/lines/line-box-metrics.ts'
import { isMarkerRight, placeMarker } from '#common/text/lines/marker-room.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import { defaultBulletFormat, isBulletFormat } from '#office/schema/lists/formats/list-formats.ts'
import {
  type CountedLevel,
  countListItem,
  fillMarker,
} from '#office/schema/lists/formats/list-items.ts'
import type { ListLevelJson, NodeJson } from '../document-json.ts'
import { levelCount } from '../docx/text-limits.ts'
import { type Marks, markerStyle } from './marked-style.ts'
import { measuredScripts } from './measured-scripts.ts'
import type { LineLook, UsualLook } from './usual-look.ts'

/** What a paragraph's marker takes of its first line. */
export interface ListMarker {
  /** px up to the text */
  readonly width: number
  readonly metrics: LineBoxMetrics
}

/** Counts the items of a text's lists, as their paragraphs come. */
export class ListMarkers {
  readonly #lists: NonNullable<UsualLook['lists']>
  readonly #counted = new Map<string, readonly (ListLevelJson & CountedLevel)[]>()

  constructor(lists: UsualLook['lists'] = {}) {
    this.#lists = lists
  }

  /** Counts the paragraph as the next item of its list. Undefined for one that is in no list, or in one that isn't known. */
  next({ attrs }: NodeJson, { lineHeight, lineBox }: LineLook): ListMarker | undefined {
    const levels = this.#levelsOf(String(attrs?.listId ?? ''))
    const at = Number(attrs?.listLevel ?? 0)
    const level = levels?.[at]
    if (!levels || !level) return undefined
    const path = countListItem(levels, at)
    // The paragraph's own marks stand first because `markerStyle` looks up sizes and fonts with
    // `find`, which takes the first match: a size named here wins over the level's.
    const marks = [...((attrs?.listMarks ?? []) as Marks), ...((level.marks ?? []) as Marks)]
    const items = fillMarker(level.text, levels, path).map(({ text, format = '' }): TextItem => {
      return { type: 'text', text, style: markerStyle(marks, lineHeight, isBulletFormat(format)) }
    })
    const breaker = TextLineBreaker.create(items, {
      measures: canvasMeasures,
      scripts: measuredScripts.rules,
      lineBox: markerLineBox(
        lineBox,
        items.map(({ text }) => text).join(''),
        Number(attrs?.markerRise ?? 0),
      ),
    })
    // Without an end to the width the marker can't wrap, so its first line holds all of it.
    const [line] = breaker.breakLinesInAmpleRoom(Number.POSITIVE_INFINITY)
    const metrics = line!.metrics
    const place = {
      indent: markerIndent,
      rightSpace: markerSpace.document,
      isAlignedRight: isMarkerRight(level),
    }
    const width = metrics.width + 2 * markerPadding
    return { width: placeMarker(width, place).textBoxRight, metrics }
  }

  #levelsOf(id: string): readonly (ListLevelJson & CountedLevel)[] | undefined {
    // Ids come from the document: one like "constructor" must not find what every object inherits.
    // Paragraphs without a list arrive with an empty id.
    const list = Object.hasOwn(this.#lists, id) ? this.#lists[id] : undefined
    if (!isRecord(list)) return undefined
    let levels = this.#counted.get(id)
    if (!levels) {
      const configs = (list.configs ?? []) as readonly Partial<ListLevelJson>[]
      // Every level gets an entry, even where the list configures fewer. The third one without a
      // config counts from 1 and has the text "%3".
      levels = Array.from({ length: levelCount }, (_, level) => {
        const {
          start = 1,
          format = defaultBulletFormat,
          text = `%${level + 1}`,
          ...look
        } = configs[level] ?? {}
        return { ...look, start, format, text, level, index: start }
      })
      // Kept for the paragraphs that follow: levels made anew would start the list again at each
      // item.
      this.#counted.set(id, levels)
    }
    return levels
  }
}
