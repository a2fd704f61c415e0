/*
 * Describes the outline that a custom shape stores, as nested attribute specs built by three small
 * helpers. The named members, records and lists are optional at each level, so a reader has to
 * cope with any of them being absent.
 */
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'

/**
 * `members('x', 'y')` gives an object with the keys `x` and `y`, both holding the same optional
 * spec.
 */
const members = (...names: readonly string[]) =>
  Object.fromEntries(names.map(name => [name, AttrSpec.optional]))

const record = (...names: readonly string[]) => AttrSpec.createOptional({ deep: members(...names) })

/**
 * The list may be absent as a whole, but its entries are made with `create`, not `createOptional`.
 */
const listOf = (deep: AttrSpec['deep']) =>
  AttrSpec.createOptional({ array: AttrSpec.create({ deep }) })

const point = record('x', 'y')
const formulas = listOf(members('name', 'fmla'))

/**
 * One spec serves all actions. Nothing here ties an action to the members it needs.
 */
const command = {
  action: AttrSpec.optional,
  point,
  points: listOf(members('x', 'y')),
  arcAttrs: record('wR', 'hR', 'stAng', 'swAng'),
}

/** The outline that a shape of the type "customGeometry" brings along, with the members of a `GeometryDefinition`. */
export const custGeomDefinition = AttrSpec.createOptional({
  deep: {
    pathList: listOf({ ...members('stroke', 'fill', 'h', 'w'), paths: listOf(command) }),
    connectionList: listOf({ ang: AttrSpec.optional, pos: point }),
    shapeGuideList: formulas,
    rect: record('l', 't', 'r', 'b'),
    adjustValueList: formulas,
    /** for editors; nothing here reads it */
    adjustHandleList: listOf({
      xyAdjustAttrs: record('gdRefX', 'gdRefY', 'maxX', 'minX', 'maxY', 'minY'),
      polarAdjustAttrs: record('gdRefAng', 'gdRefR', 'maxAng', 'minAng', 'maxR', 'minR'),
      point,
    }),
  },
})
