/*
 * Checks the tools that add members to finished classes, and the lookup of names that classes
 * declare. The cases turn on whether a member is a class's own or inherited, so most use a small
 * base class and a subclass.
 */
import { describe, expect, it } from 'vitest'
import { mixin, mixinClassMembers, mixinFunction } from './mixin.ts'
import { hasSelfPropertyName } from './self-property-name.ts'

it('knows the names that a class and its ancestors declare', () => {
  class Base {}
  class Text extends Base {
    static getSelfPropertyName() {
      return ['Text', '']
    }
  }
  class Link extends Text {}
  // Link declares nothing itself; it inherits the static method from Text.
  expect([Base, Text, Link].map(type => hasSelfPropertyName(type, 'Text'))).toEqual([
    false,
    true,
    true,
  ])
  expect(hasSelfPropertyName(Link, '')).toBe(false)
})

it('adds members over inherited ones but not over own ones', () => {
  class Base {
    size() {
      return 1
    }
  }
  class Box extends Base {}
  mixinClassMembers(Box, {
    get twice() {
      // Reads the `size` mixed in beside it, 4 and not the inherited 1, hence 8.
      return this.size() * 2
    },
    size() {
      return 4
    },
  })
  expect(new Box()).toMatchObject({ twice: 8 })
  // `size` is by now Box's own member, so a second one is refused.
  expect(() => mixinClassMembers(Box, { size: () => 5 })).toThrow(
    'Trying to mixin duplicated member size.',
  )
})

it('sets a default only where the class, or with false its base, has none', () => {
  class Base {}
  class Box extends Base {}
  mixin(Base, 'kind', 'base')
  // With false an inherited member is enough to keep the new one out.
  mixin(Box, 'kind', 'inherited', false)
  expect(new Box()).toHaveProperty('kind', 'base')
  mixin(Box, 'kind', 'box')
  // Box has its own `kind` since the call before, so this changes nothing.
  mixin(Box, 'kind', 'late')
  expect(new Box()).toHaveProperty('kind', 'box')
})

describe('a function that covers another', () => {
  const greet = (covered: () => string | undefined, name: string) => `${covered()} ${name}`

  it('gets the covered one of the nearest ancestor, bound to nothing', () => {
    class Base {
      greet(_name: string) {
        return 'hello'
      }
    }
    class Box extends Base {}
    // The covered function is looked up now, from Box's prototype upwards, not at each call.
    mixinFunction(Box.prototype, 'greet', greet, { use_super: true })
    expect(new Box().greet('you')).toBe('hello you')
  })

  it('replaces a getter, which it does not call', () => {
    class Box {
      get greet(): unknown {
        throw new Error('read')
      }
    }
    mixinFunction(Box.prototype, 'greet', greet, { use_super: true })
    // A getter has no function to cover, so an empty one stands in and gives undefined.
    expect((new Box().greet as (name: string) => string)('you')).toBe('undefined you')
  })
})
