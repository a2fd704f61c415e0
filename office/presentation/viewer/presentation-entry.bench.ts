/*
 * Measures how long a view takes from a document's JSON to its first and to its last slide. The
 * deck is built and turned into JSON once, when the module loads, so a run covers only opening,
 * drawing and taking down the view. Importing the entry sets `PresentationViewer` on `globalThis`,
 * which `open` uses.
 */
import { bench, describe } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'
import './presentation-entry.ts'

const sentence = 'A point that is made on a slide, in more words than it needs.'

const textBox = (top: number): NodeJson => ({
  type: 'text_box',
  attrs: { transform: { left: 40, top, width: 600, height: 60 } },
  content: [
    {
      type: 'text_shape',
      content: [
        {
          type: 'text_block',
          content: [{ type: 'paragraph', content: [{ type: 'text', text: sentence }] }],
        },
      ],
    },
  ],
})

const picture: NodeJson = {
  type: 'image_box',
  attrs: { transform: { left: 660, top: 150, width: 280, height: 200 } },
  content: [{ type: 'image', attrs: { file_id: 'photo' } }],
}

/**
 * Eight objects a slide: a title, five text boxes 60 high at steps of 70, a shape and a picture.
 */
const objects = [
  holder('slide', 'title'),
  ...[140, 210, 280, 350, 420].map(textBox),
  shapeBox({ left: 660, top: 380, width: 280, height: 100 }),
  picture,
]
const layout = { objects: [shapeBox({ left: 0, top: 0, width: 960, height: 24 })] }
const master = { objects: [holder('master', 'title'), holder('master', 'body')] }
/**
 * These follow the one given as `slide`, which makes 100.
 */
const slides = Array.from({ length: 99 }, () => ({ objects }))
const doc = presentationOf({ master, layout, slide: { objects } }, ...slides).toJSON()

async function open(isDone: 'draw' | 'flush'): Promise<void> {
  const view = globalThis.PresentationViewer.createDocEngine({ doc, place: document.body })
  view.ensureOperation().progressiveFlush = true
  await view.nextTick({ mode: isDone })
  // Without these two calls, views and their elements would pile up in the page from run to run.
  view.destroy()
  view.wrapper.remove()
}

describe('a deck of 100 slides, from its JSON', () => {
  bench('to the first slide', () => open('draw'))
  bench('to the last slide', () => open('flush'))
})
