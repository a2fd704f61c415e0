import { mixinClassMembers } from '../mixins/mixin.ts'
import { Schema } from '../schema/schema.ts'
import { DomRenderer } from './dom-renderer.ts'

// Gives schemas a renderer. It is added from here, because drawing builds on schemas, which therefore can't import it.

declare module '../schema/schema.ts' {
  interface Schema {
    domRenderer: DomRenderer | undefined
    getDomRenderer(): DomRenderer
  }
}

mixinClassMembers(Schema, {
  getDomRenderer() {
    this.domRenderer ??= new DomRenderer(this)
    return this.domRenderer
  },
})
