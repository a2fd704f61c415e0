/*
 * Translates the named properties of a shape into numbered options, so that text files and binary
 * ones can share the same option reader. Each name is looked up in the tables, which decide how
 * its text is read: as a number, a flag, a string or a list. Numbers and flags end up in one map
 * by option id, strings and lists as bytes in another, and both go into the result. Names that no
 * table has are dropped without an error.
 */
import { makeList } from '../../art/number-list.ts'
import {
  behindFlag,
  filledFlag,
  fitsTextFlag,
  hiddenFlag,
  letteredFlag,
  letterFlag,
  option,
  pictureFlag,
  shadowedFlag,
  strokedFlag,
} from '../../art/option-numbers.ts'
import { ShapeOptions } from '../../art/shape-options.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { utf16Bytes } from '../../container/little-endian.ts'

/** The options of shapes by the names that texts have for them. */
const numbers: ReadonlyMap<string, number> = new Map([
  ['rotation', option.rotation],
  ['relRotation', option.rotation],
  ['dxTextLeft', option.textLeft],
  ['dyTextTop', option.textTop],
  ['dxTextRight', option.textRight],
  ['dyTextBottom', option.textBottom],
  ['anchorText', option.textAnchor],
  ['txflTextFlow', option.textFlow],
  ['gtextSize', option.letterSize],
  ['cropFromTop', option.cropTop],
  ['cropFromBottom', option.cropBottom],
  ['cropFromLeft', option.cropLeft],
  ['cropFromRight', option.cropRight],
  ['pib', option.picture],
  ['pictureTransparent', option.pictureClear],
  ['pictureContrast', option.pictureContrast],
  ['pictureBrightness', option.pictureBrightness],
  ['geoLeft', option.pathLeft],
  ['geoTop', option.pathTop],
  ['geoRight', option.pathRight],
  ['geoBottom', option.pathBottom],
  ['shapePath', option.pathKind],
  ['adjustValue', option.firstAdjustment],
  ...Array.from({ length: 9 }, (_, index): [string, number] => [
    `adjust${index + 2}Value`,
    option.firstAdjustment + index + 1,
  ]),
  ['fillType', option.fillType],
  ['fillColor', option.fillColor],
  ['fillOpacity', option.fillOpacity],
  ['fillBackColor', option.fillBackColor],
  ['fillBackOpacity', option.fillBackOpacity],
  ['fillBlip', option.fillPicture],
  ['fillAngle', option.fillAngle],
  ['fillFocus', option.fillFocus],
  ['fillToLeft', option.fillToLeft],
  ['fillToTop', option.fillToTop],
  ['fillToRight', option.fillToRight],
  ['fillToBottom', option.fillToBottom],
  ['lineColor', option.lineColor],
  ['lineOpacity', option.lineOpacity],
  ['lineWidth', option.lineWidth],
  ['lineDashing', option.lineDashes],
  ['lineJoinStyle', option.lineJoin],
  ['lineEndCapStyle', option.lineCap],
  ['lineStartArrowhead', option.lineStart],
  ['lineEndArrowhead', option.lineEnd],
  ['lineStartArrowWidth', option.lineStartWidth],
  ['lineStartArrowLength', option.lineStartLength],
  ['lineEndArrowWidth', option.lineEndWidth],
  ['lineEndArrowLength', option.lineEndLength],
  ['shadowType', option.shadowKind],
  ['shadowColor', option.shadowColor],
  ['shadowHighlight', option.shadowOtherColor],
  ['shadowOpacity', option.shadowOpacity],
  ['shadowOffsetX', option.shadowRight],
  ['shadowOffsetY', option.shadowDown],
  ['shadowSecondOffsetX', option.shadowOtherRight],
  ['shadowSecondOffsetY', option.shadowOtherDown],
  ['shadowScaleXToX', option.shadowXToX],
  ['shadowScaleYToX', option.shadowYToX],
  ['shadowScaleXToY', option.shadowXToY],
  ['shadowScaleYToY', option.shadowYToY],
  ['shadowOriginX', option.shadowOriginX],
  ['shadowOriginY', option.shadowOriginY],
  ['dxWrapDistLeft', option.wrapLeft],
  ['dyWrapDistTop', option.wrapTop],
  ['dxWrapDistRight', option.wrapRight],
  ['dyWrapDistBottom', option.wrapBottom],
  ['posh', option.alignH],
  ['posrelh', option.originH],
  ['posv', option.alignV],
  ['posrelv', option.originV],
])

/** Flags share a number, in which each has its bit. */
const flags: ReadonlyMap<string, readonly [id: number, bit: number]> = new Map([
  ['fFitShapeToText', [option.textFlags, fitsTextFlag]],
  ['fGtext', [option.letterFlags, letteredFlag]],
  ['gtextFBold', [option.letterFlags, letterFlag.bold]],
  ['gtextFItalic', [option.letterFlags, letterFlag.italic]],
  ['fFilled', [option.fillFlags, filledFlag]],
  ['fLine', [option.lineFlags, strokedFlag]],
  ['fShadow', [option.shadowFlags, shadowedFlag]],
  ['fHidden', [option.shapeFlags, hiddenFlag]],
  ['fBehindDocument', [option.shapeFlags, behindFlag]],
  ['pictureGray', [option.pictureFlags, pictureFlag.grey]],
  ['pictureBiLevel', [option.pictureFlags, pictureFlag.twoTone]],
])

/**
 * Properties whose text is kept as it is, in UTF-16 bytes, rather than read as a number.
 */
const texts: ReadonlyMap<string, number> = new Map([
  ['wzName', option.name],
  ['gtextUNICODE', option.letters],
  ['gtextFont', option.letterFont],
])

/**
 * Properties that hold several entries, which `readList` packs into bytes. Names are matched
 * letter for letter, so "pVerticies" has to keep this spelling.
 */
const lists: ReadonlyMap<string, number> = new Map([
  ['pVerticies', option.pathPoints],
  ['pSegmentInfo', option.pathParts],
  ['pGuides', option.pathGuides],
  ['fillShadeColors', option.fillColors],
])

/** What a shape says of itself in pairs of a name and a value, as other old files store it. */
export function readProperties(properties: ReadonlyMap<string, string>): ShapeOptions {
  const values = new Map<number, number>()
  const data = new Map<number, BinaryView>()
  // Where two names share an id, such as "rotation" and "relRotation", the one that stands later
  // in the map wins.
  for (const [name, text] of properties) {
    const flag = flags.get(name)
    const id = numbers.get(name)
    // Undefined also for a list that can't be packed, which then leaves no entry in the data.
    const list = lists.has(name) ? readList(text) : undefined
    // Text that doesn't begin with a number counts as 0, so the option is still set.
    if (id !== undefined) values.set(id, Number.parseInt(text, 10) || 0)
    else if (flag) {
      // Flags with the same id are merged into what is there already, so none erases another. A
      // bit of 0x10 adds 0x100010 for "1" and 0x100000 for any other text, which marks the flag as
      // given but off. This works only for bits in the lower 16.
      const [flagId, bit] = flag
      // The upper half says which flags count.
      values.set(flagId, (values.get(flagId) ?? 0) | (bit << 16) | (text.trim() === '1' ? bit : 0))
    } else if (texts.has(name)) data.set(texts.get(name)!, new BinaryView(utf16Bytes(text)))
    else if (list) data.set(lists.get(name)!, list)
  }
  return new ShapeOptions(values, data)
}

/** "8;2;(0,0);(100,50)": the bytes of an entry, the count, and the entries with one number or several. */
function readList(text: string): BinaryView | undefined {
  // Parts that are absent count as 0, so a text without a count yields no entries.
  const [size = 0, count = 0] = text.split(';', 2).map(Number)
  // The count is only an upper limit: entries beyond it are ignored, and fewer are taken as they
  // come. "(100,50)" becomes the two parts "100" and "50".
  const entries = text
    .split(';')
    .slice(2, 2 + count)
    .map(entry => entry.replace(/[()]/g, '').split(','))
  // The first entry decides for the whole list how many numbers each one has; an empty list counts
  // as having one.
  const perEntry = entries[0]?.length ?? 1
  // The size is that of a whole entry: in the example above, 8 bytes for two numbers make 4 bytes
  // each.
  const width = size / perEntry
  // Sizes that don't split into numbers of 2 or 4 bytes, or that aren't numbers at all, make the
  // whole list unusable.
  if (width !== 2 && width !== 4) return undefined
  // A part that can't be read becomes 0 instead of being left out, so the numbers behind it keep
  // their places.
  const numbers = entries.map(parts => parts.map(part => Number.parseInt(part, 10) || 0))
  return makeList(numbers, width, perEntry)
}
