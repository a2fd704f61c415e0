import type { DrawingConfig } from '../geometry/drawing-config.ts'
import type { GeometryDefinition } from '../geometry/stored-outline.ts'

/** A speech balloon with a curved top, as a file might bring it along. */
const freeForm: GeometryDefinition = {
  adjustValueList: [{ name: 'adj', fmla: 'val 25000' }],
  shapeGuideList: [
    { name: 'tail', fmla: '*/ w adj 100000' },
    { name: 'floor', fmla: '*/ h 3 4' },
  ],
  rect: { l: 'l', t: 'hd4', r: 'r', b: 'floor' },
  pathList: [
    {
      paths: [
        { action: 'moveTo', point: { x: 'l', y: 'floor' } },
        { action: 'lnTo', point: { x: 'l', y: 'hd4' } },
        {
          action: 'cubicBezTo',
          points: [
            { x: 'wd4', y: 't' },
            { x: 'hc', y: 'hd2' },
            { x: 'r', y: 't' },
          ],
        },
        { action: 'lnTo', point: { x: 'r', y: 'floor' } },
        { action: 'lnTo', point: { x: 'hc', y: 'floor' } },
        { action: 'lnTo', point: { x: 'tail', y: 'b' } },
        { action: 'lnTo', point: { x: 'tail', y: 'floor' } },
        { action: 'close' },
      ],
    },
    {
      w: 100,
      h: 100,
      fill: 'darken',
      stroke: false,
      paths: [
        { action: 'moveTo', point: { x: 60, y: 50 } },
        { action: 'arcTo', arcAttrs: { wR: 10, hR: 10, stAng: 'cd2', swAng: 21600000 } },
        { action: 'close' },
      ],
    },
  ],
}

/**
 * Not turned itself: the samples below spread it and add an angle or a flip. A member after the
 * spread wins, so `height: -80` replaces the 80 here.
 */
const tilted: DrawingConfig = { schema: 'shape', type: 'arrow_notched', width: 140, height: 80 }

/** Drawings as a document stores them. */
export const sampleDrawings: readonly (readonly [title: string, config: DrawingConfig])[] = [
  ['nothing set', { schema: 'shape' }],
  ['turned by 30°', { ...tilted, deg: 30 }],
  ['mirrored, turned by 30°', { ...tilted, flip_h: true, deg: 30 }],
  ['upside down', { ...tilted, height: -80 }],
  [
    'free form',
    {
      schema: 'shape',
      type: 'customGeometry',
      custGeomDefinition: freeForm,
      width: 140,
      height: 110,
    },
  ],
  [
    'dashed, half transparent',
    {
      schema: 'shape',
      type: 'cube',
      width: 120,
      height: 90,
      'fill-opacity': 0.5,
      fill: '#ffb84d',
      stroke: '#b36b00',
      'stroke-width': 3,
      'stroke-dasharray': '8 4',
    },
  ],
  [
    'connector',
    {
      schema: 'connector',
      type: 'curvedConnector3',
      width: 140,
      height: 90,
      'stroke-width': 2,
      start_marker: 'arrow',
      end_marker: 'arrow',
    },
  ],
  [
    'unknown shape, unsafe colour',
    { schema: 'shape', type: 'gear6', fill: 'url(https://example.com/)', width: 100, height: 60 },
  ],
]
