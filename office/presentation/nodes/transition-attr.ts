import { AttrSpec } from '#office/model/attrs/attr-spec.ts'

/** How one slide follows another. Kept, but not shown. */
export const transitionAttr = AttrSpec.createOptional({
  deep: { type: AttrSpec.optional, duration: AttrSpec.optional, options: AttrSpec.optional },
})
