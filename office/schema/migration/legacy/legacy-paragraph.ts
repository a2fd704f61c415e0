import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { NodeTypeClass } from '#office/model/schema/node-type.ts'
import type { BasicParagraph } from '../../paragraph/paragraph.ts'
import { hasFlag } from '../../paragraph/textblock-class.ts'
import type { TypeClass } from '../../type-class.ts'
import { addMarksNormalizer } from './add-normalizer.ts'
import { normalizeLineHeight, normalizePixelLength } from './old-lengths.ts'

/**
 * The style of the paragraph mark was first called `textMark`, then `textMarks`. It may name marks that no schema reads any
 * more, which are left out.
 */
export function TextMark(Base: NodeTypeClass): NodeTypeClass {
  if (!hasFlag(Base, 'isMarksBlock')) throw new Error('Unable to mixin MarksBlock.')
  return class extends Base {
    override get attrs(): AttrMap {
      const normalizeMarks = AttrSpec.createMarksNormalizer(
        ({ _ }) => this.schema.maybeMarkType(String(_)) !== undefined,
      )
      const attrs = addMarksNormalizer(super.attrs, normalizeMarks)
      return { ...attrs, textMark: attrs.textMarks! }
    }
  }
}

const lengthChange = { normalizer: normalizePixelLength }

/**
 * The line height that paragraphs count as inheriting where no style has one. An attribute that only repeats what is
 * inherited is dropped, and no paragraph is ever set to this number: so those that set a line height keep it.
 */
const unusedLineHeight = 5566

const cssChanges = {
  lineHeight: { empty_value: unusedLineHeight, normalizer: normalizeLineHeight },
  paddingTop: lengthChange,
  paddingBottom: lengthChange,
}

const oldIndents: AttrMap = {
  /** the first line begins further right */
  textIndent: AttrSpec.createOptional({
    clearable: true,
    normalizer: value => (value ? true : null),
  }),
  /** px */
  paddingLeft: AttrSpec.createOptional({ ...lengthChange, empty_value: 0, clearable: true }),
}

export function LegacyParagraph(Base: NodeTypeClass): NodeTypeClass {
  if (!isParagraphClass(Base)) throw new Error('Unable to mixin Paragraph.')
  return class extends Base {
    override get cssAttrs(): AttrMap {
      return AttrSpec.mergeTypeAttrs(super.cssAttrs, cssChanges)
    }

    override get attrs(): AttrMap {
      return { ...super.attrs, ...oldIndents }
    }
  }
}

function isParagraphClass(Base: NodeTypeClass): Base is NodeTypeClass & TypeClass<BasicParagraph> {
  return hasFlag(Base, 'isParagraph')
}

const headingAttrs: AttrMap = {
  orlihead: AttrSpec.optional,
  /** from 1 */
  level: AttrSpec.optional,
}

/** Headings had a type of their own. */
export function LegacyHeading(Base: NodeTypeClass): NodeTypeClass {
  return class extends Base {
    static getSelfPropertyName(): string {
      return 'LegacyHeading'
    }

    override get attrs(): AttrMap {
      return { ...super.attrs, ...headingAttrs }
    }
  }
}
