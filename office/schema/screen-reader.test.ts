/*
 * Renders one block at a time inside a document and lists the elements that have a `role`, each
 * with its label or level. An empty list means that the block announces nothing through a role.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentOf } from './testing/document-of.ts'

const text: NodeJson = { type: 'text', text: 'Text' }
/**
 * Levels count from 0 in the attributes, so level 1 is announced as `heading 2`.
 */
const heading = { headingId: 'a', headingLevel: 1 }
/**
 * Called without arguments, it gives a shape whose only paragraph is empty, the case in which the
 * description is read out.
 */
const shapeWith = (...content: NodeJson[]): NodeJson => ({
  type: 'shape',
  attrs: { alt: 'A box' },
  content: [{ type: 'text_box', content: [{ type: 'paragraph', content }] }],
})

it.each<[string, NodeJson, string[]]>([
  [
    'a heading and its level',
    { type: 'paragraph', attrs: heading, content: [text] },
    ['heading 2'],
  ],
  ['no heading without a text', { type: 'paragraph', attrs: heading }, []],
  [
    'no heading where only a link leads',
    { type: 'paragraph', attrs: { ...heading, isLinkTarget: true }, content: [text] },
    [],
  ],
  [
    "a picture's description",
    { type: 'paragraph', content: [{ type: 'picture', attrs: { alt: 'A hill' } }] },
    ['img A hill'],
  ],
  [
    'the description of an empty shape',
    { type: 'paragraph', content: [shapeWith()] },
    ['img A box'],
  ],
  ['the text of a shape instead', { type: 'paragraph', content: [shapeWith(text)] }, []],
])('tells a screen reader %s', (_fact, block, expected) => {
  const drawn = documentOf(block).child(3).content.render({ target: 'general' })
  // A label wins over a level. Headings are expected to have no label, so their level shows up.
  const told = [...drawn.querySelectorAll('[role]')].map(
    element => `${element.role} ${element.ariaLabel ?? element.ariaLevel}`,
  )
  expect(told).toEqual(expected)
})
