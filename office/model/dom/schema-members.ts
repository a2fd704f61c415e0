/*
 * Gives `SchemaBase` two methods through `mixinClassMembers`: each makes a new parser or renderer
 * for the schema that it is called on. The module has no exports and is imported for this effect.
 */
import type { SchemaMembers } from '../schema/installed-members.ts'
import type { Schema } from '../schema/schema.ts'
import { SchemaBase } from '../schema/schema-base.ts'
import { mixinClassMembers } from '../util/mixin.ts'
import { DomParser } from './dom-parser.ts'
import { DomRenderer } from './dom-renderer.ts'

const domMembers: Pick<SchemaMembers, 'createDomParser' | 'createDomRenderer'> & ThisType<Schema> =
  {
    createDomParser() {
      return new DomParser(this)
    },
    createDomRenderer() {
      return new DomRenderer(this)
    },
  }

mixinClassMembers(SchemaBase, domMembers)
