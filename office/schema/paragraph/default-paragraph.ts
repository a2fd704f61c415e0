import type { TextblockClass } from './textblock-class.ts'

/** A paragraph that is drawn as it stands: no line break is added where it is empty. */
export function DefaultParagraph<B extends TextblockClass>(Base: B) {
  return class DefaultParagraphType extends Base {
    static getSelfPropertyName(): string {
      return 'DefaultParagraph'
    }
  }
}
