/*
 * Builds the JSON of a complete new presentation: settings, one master with its layouts, and one
 * slide with an empty title and subtitle. Places and text styles are set on the master, the
 * layouts change some of them, and the slide's holders carry neither. The parts are tied together
 * by ids, so `minimalist_white`, `title_slide` and the holders' `type_id` must agree wherever they
 * occur.
 */
import { presentationVersion } from '#common/files/document-versions.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { holderListId } from '../holder-list.ts'
import { createDefaultLayouts } from './default-layouts.ts'
import { arial, grey, levels, marksOf, node, type Rect, transformOf } from './slide-json.ts'

/** What an engine without a document shows: a white master with sixteen layouts, and an empty title. */
export function defaultPresentationJson(): NodeJson {
  return node('doc', { schema: presentationVersion, type: 'presentation', cx: 960, cy: 540 }, [
    node('settings'),
    node('master_container', {}, [createMaster()]),
    node('slide_container', { page_num_enabled: false }, [createTitleSlide()]),
  ])
}

function createTitleSlide(): NodeJson {
  // Without a transform of its own, a holder lies where the one of its kind in the layout does.
  // For the title that is left 56.69, top 182.13.
  const holder = (kind: string): NodeJson =>
    node(`${kind}_slide_holder`, { type_id: '0' }, [
      node(`${kind}_slide_holder_shape`, {}, [
        node(`${kind}_slide_holder_text_block`, {}, [node('paragraph')]),
      ]),
    ])
  const attrs = {
    master_id: 'minimalist_white',
    layout_id: 'title_slide',
    // Unlike other new slides, it has the same id each time.
    id: 'e9f4HnXr2S',
    is_visible: true,
  }
  return node('slide', attrs, [
    node('slide_background'),
    node('slide_content_container', {}, [holder('title'), holder('sub_title')]),
    node('note', {}, [node('paragraph')]),
  ])
}

function createMaster(): NodeJson {
  return node('master', { id: 'minimalist_white' }, [
    node('master_background', { color: 'ffffff', opacity: 1 }),
    node('master_content_container', {}, [
      masterTitle('title', [35, 45, 890, 82], {
        textMarks: [...marksOf({ size: 40, bold: true, color: '#292929' }), arial],
      }),
      masterBody([35, 139.84, 890, 343.56]),
      masterTitle('page_number', [898, 490, 50, 37.2], {
        textMarks: [...marksOf({ size: 12, color: grey }), arial],
        textAlign: 'right',
      }),
    ]),
    node('layout_container', {}, createDefaultLayouts()),
  ])
}

/** A title, or the number of the page, whose text is built like that of a title. */
function masterTitle(kind: string, rect: Rect, style: NodeJson['attrs']): NodeJson {
  // A page number has its own outer node but a title's shape and text block, since masters have
  // these only for titles and bodies.
  return node(`${kind}_master_holder`, transformOf(rect), [
    node('title_master_holder_shape', {}, [
      node('title_master_holder_text_block', {}, [node('holder_paragraph', style)]),
    ]),
  ])
}

function masterBody(rect: Rect): NodeJson {
  /** 5 pt in px */
  const gap = 6.67
  const paragraphs = levels.map(level => {
    // The top level has 18 pt letters and a gap on both sides, the deeper ones 14 pt and a gap
    // below only. List markers get the same marks as the text.
    const isFirst = level.listLevel === 0
    const marks = [...marksOf({ size: isFirst ? 18 : 14, color: grey }), arial]
    return node('holder_paragraph', {
      ...level,
      textMarks: marks,
      listMarks: marks,
      lineHeight: 1.15,
      paddingBottom: gap,
      ...(isFirst && { paddingTop: gap }),
    })
  })
  return node('body_master_holder', transformOf(rect), [
    node('body_master_holder_shape', {}, [
      node(
        'body_master_holder_text_block',
        { listMap: { [holderListId]: { indent: 0, type: 'ol' } } },
        paragraphs,
      ),
    ]),
  ])
}
