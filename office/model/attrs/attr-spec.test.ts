/*
 * Pins down how attribute specs behave, from the option combinations that the constructor refuses
 * to the static operations on whole records: computing, changing, copying, normalising and
 * deriving. Many cases compare with `toBe`, since an operation that changes nothing must give back
 * the same object, and with `toStrictEqual`, which tells a missing key from one set to undefined.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec, type AttrSpecOptions } from './attr-spec.ts'

const attr = (options?: AttrSpecOptions) => new AttrSpec(options)
const required = { x: AttrSpec.empty }

describe('a spec', () => {
  it.each<[string, AttrSpecOptions, string]>([
    [
      'default and optional',
      { default: 1, optional: true },
      'with both default value and `optional`.',
    ],
    ['default and deep', { default: 1, deep: {} }, 'with both default value and `deep`.'],
    ['deep and array', { deep: {}, array: attr() }, 'with both `deep` and `array`.'],
    [
      'array and normaliser',
      { array: attr(), normalizer: [1] },
      'with both `array` and `normalizer`.',
    ],
    [
      'optional around required',
      { deep: required, optional: true },
      'required attribute inside `deep`.',
    ],
    ['clearable and fixed', { clearable: true, settable: false }, 'clearable but non-settable.'],
    ['a refused default', { default: 2, normalizer: [1] }, 'given normalizer. 2 => undefined'],
    [
      'a changed empty value',
      { empty_value: 2, normalizer: () => 3 },
      'Given empty value can not pass given normalizer. 2 => 3',
    ],
  ])('refuses %s', (_, options, message) => {
    // The constructor runs the check itself, but only in a development build, so these cases
    // depend on the tests running as one.
    expect(() => attr(options)).toThrow(message)
  })

  it('reads `copyable` as −1, 0 or 1', () => {
    const given = [-5, 0, false, true, undefined, Number.NaN]
    expect(given.map(copyable => attr({ copyable }).copyable)).toEqual([-1, 0, 0, 1, 1, 1])
  })

  // `default` is for creating nodes, the empty value for reading what isn't set. For an optional
  // record it is put together from its members; `c` has neither a default nor an empty value and
  // is left out.
  it('means its empty value where the attribute is missing', () => {
    expect(attr({ default: 22, empty_value: 11 }).getDefaultValue()).toBe(11)
    const deep = {
      a: attr({ default: 1 }),
      b: attr({ empty_value: 2, optional: true }),
      c: AttrSpec.optional,
    }
    expect(attr({ optional: true, deep }).getEmptyValue()).toEqual({ a: 1, b: 2 })
  })
})

describe('computing values', () => {
  it('puts the default in place of what is refused and drops what is unknown', () => {
    const map = {
      a: attr({ default: 'top', normalizer: ['top', 'middle', 'bottom'] }),
      b: AttrSpec.optional,
    }
    expect(AttrSpec.computeAttrs(map, { a: 'center', c: 9 })).toStrictEqual({ a: 'top' })
  })

  // A missing list is computed as an empty one, so it can't fail for want of a value.
  it('fails without a required value, which a list never is', () => {
    expect(() => AttrSpec.computeAttrs(required)).toThrow('No value in attribute.')
    const lists = { list: attr({ array: AttrSpec.empty }) }
    expect([required, lists].map(map => AttrSpec.isAttrsRequired(map))).toEqual([true, false])
    expect(AttrSpec.computeAttrs(lists)).toEqual({ list: [] })
  })

  // The normalizer accepts 1 while the spec is built and refuses everything afterwards. The
  // refused 2 is replaced by the default, which is refused as well, and the error ends what would
  // otherwise go round forever.
  it('gives up on a default that is refused later', () => {
    let isOpen = true
    const spec = attr({ default: 1, normalizer: value => (isOpen ? value : undefined) })
    isOpen = false
    expect(() => AttrSpec.computeAttr(spec, 2)).toThrow('Infinity recursion detected.')
  })

  // The text '3' isn't converted: it is refused and the default 0 steps in. In the list, a refused
  // element leaves null to hold its place, but at the end it is cut off.
  it('goes into records and lists', () => {
    const map = {
      box: attr({ deep: { w: attr({ default: 0, normalizer: 'number' }) } }),
      stops: attr({ array: attr({ optional: true, normalizer: 'number' }) }),
    }
    expect(AttrSpec.computeAttrs(map, { box: { w: '3' }, stops: [1, 'x', 2, 'y'] })).toEqual({
      box: { w: 0 },
      stops: [1, null, 2],
    })
    const stops = [1, 2]
    expect(AttrSpec.computeAttrs(map, { stops }).stops).toBe(stops)
  })

  // `constructor` and `toString` exist on every plain object, so reading them without an
  // own-property test would find a value here.
  it('never mistakes an inherited member for a value', () => {
    expect(AttrSpec.computeAttrs({ constructor: AttrSpec.optional }, {})).toStrictEqual({})
    expect(AttrSpec.checkAttrs(required, { x: 1, toString: 1 })).toBe(false)
  })
})

describe('changing values', () => {
  const map = { a: AttrSpec.optional, b: AttrSpec.optional }

  // Undefined, an equal value and an unknown name all count as no change, so the old record itself
  // comes back.
  it('replaces, removes on null and keeps on an absent change', () => {
    const old = { a: 1, b: 2 }
    expect(AttrSpec.copyAttrs(map, old, { a: 3 })).toStrictEqual({ a: 3, b: 2 })
    expect(AttrSpec.copyAttrs(map, old, { a: null })).toStrictEqual({ b: 2 })
    expect(AttrSpec.copyAttrs(map, old, { a: undefined, b: 2, c: 5 })).toBe(old)
  })

  // The old values come before the change. What was absent before is undone with null, which
  // removes it.
  it('gives the changes that undo others', () => {
    expect(AttrSpec.invertAttrs(map, { a: 3 }, { a: 5 })).toStrictEqual({ a: 3 })
    expect(AttrSpec.invertAttrs(map, {}, { a: 5 })).toStrictEqual({ a: null })
  })

  // The keys of a patch are indexes: 2 appends to a list of two, and null at the last place
  // shortens it. Indexes out of reach are ignored. The inverse has null for index 2 because the
  // old list had nothing there.
  it('patches lists by index in loose mode', () => {
    const lists = { list: attr({ array: AttrSpec.optional }) }
    const patch = (change: object) =>
      AttrSpec.copyAttrs(lists, { list: ['a', 'b'] }, { list: change }, true).list
    expect(patch({ 2: 'x' })).toEqual(['a', 'b', 'x'])
    expect(patch({ 1: null })).toEqual(['a'])
    expect(patch({ '-1': 'x', 4000000000: 'x' })).toEqual(['a', 'b'])
    expect(
      AttrSpec.invertAttrs(lists, { list: ['a', 'b'] }, { list: { 1: 'y', 2: 'x' } }, true),
    ).toEqual({ list: { 1: 'b', 2: null } })
    expect(AttrSpec.checkAttrs(lists, { list: { 1: 'y' } }, true)).toBe(true)
    expect(AttrSpec.checkAttrs(lists, { list: { one: 'y' } }, true)).toBe(false)
  })
})

// The spec `id` has `copyable` −1, so its value moves to `__id` and leaves `id` free for a new
// name. With plain specs nothing moves and no new record is made.
it('puts ids aside in copies, and gives back records that a copy carries whole', () => {
  const values = { id: 'k', x: 1 }
  expect(AttrSpec.copyableAttrs({ id: AttrSpec.id, x: attr() }, values)).toStrictEqual({
    x: 1,
    __id: 'k',
  })
  expect(AttrSpec.copyableAttrs({ id: attr(), x: attr() }, values)).toBe(values)
})

describe('normalising', () => {
  // Unlike computing, this fills in no default: the refused 2.5 is just dropped, although `a` has
  // one. Something that isn't a record gives undefined.
  it('drops what is refused and keeps what is unknown', () => {
    const map = { a: attr({ default: 1, normalizer: 'integer' }), b: AttrSpec.optional }
    const values = { a: 2, b: 1, other: 'x' }
    expect(AttrSpec.normalizeAttrValues(map, values)).toBe(values)
    expect(AttrSpec.normalizeAttrValues(map, { a: 2.5, other: 'x' })).toStrictEqual({ other: 'x' })
    expect(AttrSpec.normalizeAttrValues(map, 'x')).toBeUndefined()
  })

  it('takes null out of lists unless it is allowed', () => {
    const list = [1, null, 2]
    const same = (value: unknown) => value
    expect(AttrSpec.normalizeArrayValue(list, same)).toEqual([1, 2])
    expect(AttrSpec.normalizeArrayValue(list, same, { allowNull: true })).toBe(list)
    expect(AttrSpec.normalizeArrayValue([], same, { pruneEmpty: true })).toBeUndefined()
  })

  // True keeps a mark, false drops it and an object takes its place. The bare text 'em' isn't a
  // mark and goes too, and a list left with nothing becomes undefined.
  it('lets a predicate keep, drop or replace marks', () => {
    const normalize = AttrSpec.createMarksNormalizer(({ _ }) =>
      _ === 'old' ? { _: 'new' } : _ === 'em',
    )
    expect(normalize([{ _: 'em' }, { _: 'old' }, { _: 'u' }, 'em'])).toEqual([
      { _: 'em' },
      { _: 'new' },
    ])
    expect(normalize([{ _: 'u' }])).toBeUndefined()
  })
})

// Options are laid over those of the base spec, so `hidden` survives the new default. Null removes
// `b`, and an undefined set of changes is passed over. `toString` is inherited, not an attribute
// of the base, hence the error.
it('derives maps by removing, replacing and changing specs', () => {
  const base = { a: attr({ default: 1, hidden: true }), b: AttrSpec.optional }
  const derived = AttrSpec.mergeTypeAttrs(base, { a: { default: 2 }, b: null }, undefined)
  expect(derived).toEqual({ a: expect.objectContaining({ default: 2, hidden: true }) })
  expect(() => AttrSpec.mergeTypeAttrs(base, { toString: {} })).toThrow(
    new RangeError('Base attribute `toString` is missing.'),
  )
})
