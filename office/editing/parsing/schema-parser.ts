import { mixinClassMembers } from '#office/model/mixins/mixin.ts'
import { Schema } from '#office/model/schema/schema.ts'
import { DomParser } from './dom-parser.ts'

// Loaded by whoever takes in what is pasted: readers of documents do without.

declare module '#office/model/schema/schema.ts' {
  interface Schema {
    getDomParser(): DomParser
  }
}

const parsers = new WeakMap<Schema, DomParser>()

mixinClassMembers(Schema, {
  getDomParser() {
    let parser = parsers.get(this)
    if (!parser) {
      parser = new DomParser(this)
      parsers.set(this, parser)
    }
    return parser
  },
})
