/*
 * Node type by which old schemas read graphs, with an id and a free-form `config`, until a
 * migration step converts them.
 */
import { randomId } from '#common/random-id.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { InlineObjectType } from '#office/model/schema/inline-types.ts'
import { isRecord } from '#office/model/values/records.ts'

/**
 * The id's default is a function, so no id is fixed at loading. A `config` that isn't a record is
 * normalised to null.
 */
const graphAttrs: AttrMap = {
  orligraph: AttrSpec.create({ default: () => randomId(), copyable: 0 }),
  config: AttrSpec.create({ default: {}, normalizer: value => (isRecord(value) ? value : null) }),
}

/** Shapes, lines and pictures were of one type. */
export class LegacyGraph extends InlineObjectType {
  static override getSelfPropertyName(): string {
    return 'LegacyGraph'
  }

  override get attrs(): AttrMap {
    return graphAttrs
  }
}
