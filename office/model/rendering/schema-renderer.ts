import { mixinClassMembers } from '../mixins/mixin.ts'
import { Schema } from '../schema/schema.ts'
import { DomRenderer } from './dom-renderer.ts'

// How a schema draws its nodes. Drawing builds on all that nodes are, so it stands above them.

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
