/*
 * Checks marks, their types and operations on sets against a small schema built here. Its mark
 * types are compiled from a list whose order is their rank, and most expected sets depend on that
 * order. Marks come from JSON through the helpers below, as stored documents would give them. Many
 * checks use `toBe`, because returning the very same set is how an operation reports that nothing
 * changed.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec } from '../attrs/attr-spec.ts'
import type { Schema } from '../schema/schema.ts'
import { CssMarkType, ToggleableCssMarkType } from './css-mark-type.ts'
import { Mark } from './mark.ts'
import type { MarkJson } from './mark-json.ts'
import { MarkType } from './mark-type.ts'

class FontSize extends CssMarkType {
  override get attrs() {
    // The two numbers tell the shared marks apart: the preset mark gets 14, the default mark 11.
    // The 11 is also the size that script shrinks when no other mark gives one.
    return { value: new AttrSpec({ default: 14, empty_value: 11, normalizer: 'positiveNumber' }) }
  }
  override get cssName() {
    return 'font-size'
  }
  override getCssValue(mark: Mark) {
    return `${mark.getValue()}pt`
  }
}

abstract class Toggle extends ToggleableCssMarkType {
  /**
   * Where two values meet in one property, `joinValues` drops "none", so a line that is off can't
   * spoil one that is on.
   */
  override get cssDefaultValue() {
    return 'none'
  }
}

abstract class Decoration extends Toggle {
  override get cssType() {
    // Strike and underline share one CSS property; with "overwrite" the mark of higher rank would
    // erase the other's line.
    return 'append' as const
  }
  override get cssName() {
    return 'text-decoration-line'
  }
}

class Underline extends Decoration {
  override get cssValue() {
    return 'underline'
  }
}

class Strike extends Decoration {
  override get cssValue() {
    return 'line-through'
  }
}

class Superscript extends Toggle {
  static override getSelfPropertyName() {
    // `setToStyle` finds script marks by this name, not by class. Subscript inherits it, so one
    // `ignoreMarks` entry leaves out both.
    return 'Script'
  }
  override get cssName() {
    return 'vertical-align'
  }
  override get cssValue() {
    return 'super'
  }
  override get fontSizeRatio() {
    return 0.8
  }
}

class Subscript extends Superscript {
  override get cssValue() {
    return 'sub'
  }
}

class Color extends MarkType {
  override get attrs() {
    return { value: AttrSpec.optional }
  }
}

class Link extends Color {
  override get inclusiveBefore() {
    return false
  }
}

/** Marks of several notes: they join instead of replacing each other. */
class Notes extends Color {
  /**
   * From here on the set functions call `merge`, `split` and `intersect` instead of comparing with
   * `eq`.
   */
  override get supportMerge() {
    return true
  }
  override merge(a: Mark, b: Mark) {
    const added = ids(b).filter(id => !ids(a).includes(id))
    // Giving back `a` itself lets `addToSet` return the old set. Otherwise the new ids go behind
    // the present ones: a, b with c gives a, b, c.
    return added.length > 0 ? this.create({ value: [...ids(a), ...added] }) : a
  }
  override split(a: Mark, b: Mark) {
    const rest = ids(a).filter(id => !ids(b).includes(id))
    // Equal lengths mean that nothing was taken out, so `a` itself goes back; null tells
    // `removeFromSet` to drop the mark.
    if (rest.length === ids(a).length) return a
    return rest.length > 0 ? this.create({ value: rest }) : null
  }
  override intersect(a: Mark, b: Mark) {
    const common = ids(a).filter(id => ids(b).includes(id))
    return common.length > 0 ? this.create({ value: common }) : null
  }
}

const ids = (mark: Mark) => mark.getValue<string[]>()

/** The part of a schema that marks ask for. */
const schema = {
  // `types` is declared further down and itself needs this object. That works because the lookup
  // reads it when called, not when the schema is made.
  maybeMarkType: (name: string) => types[name],
  markType: (name: string) => types[name],
  markFromJSON: (json: MarkJson) => Mark.fromJSON(schema, json),
} as unknown as Schema
/**
 * Ranks run from 0 for font_size to 8 for notes. Strong and underline share a class but are two
 * types, so a set can hold both.
 */
const types = MarkType.compile(schema, [
  ['font_size', FontSize],
  ['strong', Underline],
  ['strike', Strike],
  ['superscript', Superscript],
  ['subscript', Subscript],
  ['color', Color],
  ['underline', Underline],
  ['link', Link],
  ['notes', Notes],
])

/**
 * Without a value the key is left out altogether, so `create` sees no attributes and gives the
 * type's shared preset mark.
 */
const mark = (_: string, value?: unknown) =>
  Mark.fromJSON(schema, value === undefined ? { _ } : { _, value })
const marks = (...json: MarkJson[]) => Mark.setFromJSON(schema, json)
const size12 = mark('font_size', 12)
const strong = mark('strong')

describe('a mark type', () => {
  it('shares one mark for its name alone, and one for what no mark means', () => {
    const { font_size: type } = types
    expect(type!.create()).toBe(type!.create({}))
    // One is made without attributes, the other from the default attribute values, hence two
    // different sizes.
    expect([type!.getPresetMark().getValue(), type!.getDefaultMark().getValue()]).toEqual([14, 11])
    expect(type!.rank).toBe(0)
  })

  it('needs its value attribute and a name of its own', () => {
    class Bare extends MarkType {}
    expect(() => new Bare('bare', 0, schema)).toThrow(
      'Attribute value is not defined in mark bare.',
    )
    expect(() =>
      MarkType.compile(schema, [
        ['a', Color],
        ['a', Link],
      ]),
    ).toThrow(new RangeError('Duplicate mark type name: a'))
  })
})

describe('mark JSON', () => {
  it('stores a toggle that is on as its name alone, whatever the age of the document', () => {
    // `is_on` is read as the value. Since on is what the bare name means, writing leaves it out,
    // while off has to be written.
    const old = Mark.fromJSON(schema, { _: 'strong', is_on: true })
    expect(old.eq(strong)).toBe(true)
    expect(old.toJSONString()).toBe('{"_":"strong"}')
    expect(mark('strong', false).toJSON()).toStrictEqual({ _: 'strong', value: false })
  })

  it('is the same as object, text and stream', async () => {
    const pieces: string[] = []
    // The stream arrives in three pieces, the name, the attributes and the closing brace, which
    // make valid JSON only when joined in order.
    const writer = { file: [], write: async (text: string) => pieces.push(text) }
    await size12.toJSONStream(writer)
    expect(size12.toJSON()).toStrictEqual({ _: 'font_size', value: 12 })
    expect([size12.toJSONString(), pieces.join('')]).toEqual(
      Array(2).fill('{"_":"font_size","value":12}'),
    )
  })
})

describe('a set of marks', () => {
  it('is sorted by rank and keeps the later of two marks of one type', () => {
    const size14 = mark('font_size', 14)
    // The list isn't in ascending rank, so `setFrom` keeps one mark per type, the later size 14,
    // and sorts: rank 0 before rank 1.
    expect(Mark.setFrom([size12, strong, size14])).toEqual([size14, strong])
    expect(Mark.setFrom([])).toBe(Mark.none)
  })

  it('stays the same object when nothing changes', () => {
    const set = [size12, strong]
    // `create` with attributes makes a new object, so this shows that the comparison goes by
    // content and the mark already present stays.
    expect(types.strong!.create({ value: true }).addToSet(set)).toBe(set)
    // Strong that is off isn't equal to strong that is on, so removing it takes nothing away.
    expect(mark('strong', false).removeFromSet(set)).toBe(set)
    expect(mark('color', 'red').removeFromSet(set)).toBe(set)
    expect(Mark.filterSet(set, () => true)).toBe(set)
    expect(Mark.trimSet(set, [mark('color', 'red')])).toBeNull()
  })

  it('replaces a mark of the same type and inserts others by rank', () => {
    const off = mark('strong', false)
    expect(off.addToSet([size12, strong])).toEqual([size12, off])
    // Strong, of rank 1, is the first mark that ranks above font size, so the new one goes in
    // before it.
    expect(size12.addToSet([strong])).toEqual([size12, strong])
    // A null is skipped, and a lone mark counts as a set of one.
    expect(Mark.mergeSet([strong], null, off)).toEqual([off])
  })

  it('joins, parts and intersects marks that merge', () => {
    const set = [strong, mark('notes', ['a', 'b'])]
    expect(mark('notes', ['a']).addToSet(set)).toBe(set)
    expect(ids(mark('notes', ['c']).addToSet(set)[1]!)).toEqual(['a', 'b', 'c'])
    expect(mark('notes', ['c']).removeFromSet(set)).toBe(set)
    // The order of the ids doesn't matter. Nothing is left of the notes, so the whole mark goes.
    expect(mark('notes', ['b', 'a']).removeFromSet(set)).toEqual([strong])
    expect(ids(Mark.intersectMarks(set, mark('notes', ['b', 'c']))[0]!)).toEqual(['b'])
  })

  it('has in common only what all sets agree on', () => {
    const red = mark('color', 'red')
    // Size 12 fails at the second set and red at the third; being absent from one set is enough.
    expect(Mark.intersectMarks([size12, strong, red], [strong, red], [strong])).toEqual([strong])
    expect(Mark.intersectMarks([size12], mark('font_size', 14))).toEqual([])
  })
})

describe('lists of mark JSON', () => {
  // `b` and `b2` have the same type name but different values. These lists carry no rank, so
  // positions alone decide their order.
  const [a, b, b2, c] = [{ _: 'a' }, { _: 'b' }, { _: 'b', value: 2 }, { _: 'c' }]

  it('merge from the last to the first', () => {
    // The last list is the base: `b` gives way to its `b2`, and `a`, which it lacks, goes to the
    // end.
    expect(Mark.mergeSetJSON([a, b], [], [b2, c])).toEqual([b2, c, a])
    const last = [b2]
    expect(Mark.mergeSetJSON([b], last)).toBe(last)
  })

  it('compare and trim without regard to order', () => {
    expect(Mark.sameSetJSON([a, b], [b, a])).toBe(true)
    expect(Mark.sameSetJSON([a, b], [a, b2])).toBe(false)
    // `b` stays because `b2` has another value; only `c` matches.
    expect(Mark.trimSetJSON([a, b, c], [{ _: 'c' }, b2])).toEqual([a, b])
    expect(Mark.trimSetJSON([a], [b])).toBeNull()
  })
})

describe('the style of a set', () => {
  // Each row holds a title, the marks and their style. The script rows come from 20 × 0.8 = 16
  // and, without a size, 11 × 0.8 = 8.8. In the last one subscript that is off is passed over, so
  // "super" stays.
  it.each<[string, MarkJson[], Record<string, string>]>([
    [
      'joins lines',
      [{ _: 'strike' }, { _: 'underline' }],
      { 'text-decoration-line': 'line-through underline' },
    ],
    [
      'lets a line that is off leave the others alone',
      [{ _: 'strike' }, { _: 'underline', value: false }],
      { 'text-decoration-line': 'line-through' },
    ],
    [
      'shrinks script',
      [{ _: 'font_size', value: 20 }, { _: 'superscript' }],
      { 'font-size': '16pt', 'vertical-align': 'super' },
    ],
    [
      'takes the usual size for script that has none',
      [{ _: 'superscript' }, { _: 'subscript', value: false }],
      { 'font-size': '8.8pt', 'vertical-align': 'super' },
    ],
  ])('%s', (_, json, style) => {
    // `setToStyle` gives an object without a prototype; the spread makes a plain one to compare.
    expect({ ...Mark.setToStyle(marks(...json)) }).toEqual(style)
  })

  it('leaves out what it is told to', () => {
    // An ignored script mark neither sets its alignment nor shrinks the text, so 12pt stays as it
    // is.
    expect({
      ...Mark.setToStyle([size12, mark('superscript')], { ignoreMarks: 'Script' }),
    }).toEqual({ 'font-size': '12pt' })
  })
})

describe('the marks at the end of a link', () => {
  const link = mark('link', 'https://a.example')
  const blue = mark('color', 'blue')
  // Written in order of rank, as the set functions expect.
  const linked = [strong, blue, mark('underline'), link]

  it('take colour and line from the text that follows', () => {
    const red = mark('color', 'red')
    // Underline goes with the link, and red replaces blue because the following text has it;
    // strong isn't affected.
    expect(Mark.computeActiveMark(schema, linked, [red])).toEqual([strong, red])
    expect(Mark.computeActiveMark(schema, linked, [])).toEqual([strong])
  })

  it('stay inside one link and lose the looks of a different one', () => {
    expect(Mark.computeActiveMark(schema, linked, [link])).toBe(linked)
    const other = mark('link', 'https://b.example')
    // Blue goes here although the following text has it too, since that text belongs to another
    // link.
    expect(Mark.computeActiveMark(schema, linked, [blue, other])).toEqual([strong])
  })
})
