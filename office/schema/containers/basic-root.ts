import { type MarkSet, setFrom } from '#office/model/marks/mark-set.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import { RootType } from '#office/model/schema/root-type.ts'

const defaultMarkNames = ['font_size', 'font_family', 'em', 'strong', 'color']

/** The root of documents and presentations. It says how text looks that has no style at all. */
export class BasicRoot extends RootType {
  static override getSelfPropertyName(): string {
    return 'BasicRoot'
  }

  buildDefaultMarks(): MarkSet {
    return setFrom(defaultMarkNames.map(name => this.schema.markType(name).getDefaultMark()))
  }

  buildDefaultStyles(): Readonly<Record<string, string>> {
    return { 'line-height': '1', 'font-variant': 'normal', 'font-stretch': 'normal' }
  }

  override createDefaultContentStyles(): Readonly<Record<string, string>> {
    return { ...this.buildDefaultStyles(), ...setToStyle(this.buildDefaultMarks()) }
  }
}
