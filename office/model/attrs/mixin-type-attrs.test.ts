/*
 * Checks that changed attributes show on the class given but not on its base, and that changing an
 * attribute the type lacks throws.
 */
import { describe, expect, it } from 'vitest'
import { AttrSpec } from './attr-spec.ts'
import { mixinTypeAttrs, mixinTypeAttrValue } from './mixin-type-attrs.ts'

describe('the attributes of a type', () => {
  class Base {
    get attrs(): Readonly<Record<string, AttrSpec>> {
      return { a: AttrSpec.optional, b: new AttrSpec({ default: 1, hidden: true }) }
    }
  }

  it('change for one class and leave its base alone', () => {
    class Box extends Base {}
    // The null removes `a`, while `b` gets a new default and keeps `hidden`.
    mixinTypeAttrs(Box, { a: null, b: { default: 5 }, c: AttrSpec.id })
    const { attrs } = new Box()
    expect(Object.keys(attrs)).toEqual(['b', 'c'])
    expect(attrs.b).toMatchObject({ default: 5, hidden: true })
    expect(Object.keys(new Base().attrs)).toEqual(['a', 'b'])
  })

  it('must be there to be changed', () => {
    class Box extends Base {}
    // Plain objects inherit `constructor`, so a lookup that went beyond own members would find
    // something there.
    for (const name of ['missing', 'constructor']) {
      expect(() => mixinTypeAttrValue(Box, name, 'default', 1)).toThrow(
        'Given attr name is invalid.',
      )
    }
  })
})
