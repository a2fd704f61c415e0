/*
 * Tells the type checker which kinds documents add to those that the model knows; nothing of it
 * exists at run time. The names and types are merged into the interfaces of the model's own
 * module, so that it needn't import anything from here. The imports also make this file a module,
 * without which `declare module` would declare a new module instead of extending that one.
 */
import type { ContentEditable } from './containers/content-editable.ts'
import type { EditAreaType } from './containers/edit-area.ts'
import type { HeaderFooterType } from './containers/header-footer.ts'
import type { IndependentScroller } from './containers/independent-scroller.ts'
import type { Drawing } from './objects/drawing.ts'

/**
 * A mixin is a function that returns a class, so the type of its instances takes two steps: what
 * it returns, then what that constructs. Parameters of type `never` let mixins with any parameters
 * fit.
 */
type MadeBy<Mixin extends (...args: never) => new (...args: never) => unknown> = InstanceType<
  ReturnType<Mixin>
>

declare module '#office/model/schema/kinds.ts' {
  // Kinds with a type of their own to offer. Those made by a mixin go through `MadeBy`, as there
  // is no finished class to name. None of these names is repeated in `documents` below.
  interface KindTypes {
    readonly ContentEditable: MadeBy<typeof ContentEditable>
    readonly Drawing: Drawing
    readonly EditArea: EditAreaType
    readonly HeaderFooter: HeaderFooterType
    readonly IndependentScroller: MadeBy<typeof IndependentScroller>
  }

  interface Kinds {
    /** what types of nodes answer to, in documents and, for many of them, on slides */
    readonly documents:
      | 'BasicParagraph'
      | 'BasicRoot'
      | 'BasicTableType'
      | 'Connector'
      | 'CssBlock'
      | 'Decorator'
      | 'DefaultParagraph'
      | 'Document'
      | 'DocumentTextBox'
      | 'Equation'
      | 'Footer'
      | 'HardBreak'
      | 'Header'
      | 'HeadingBlock'
      | 'HorizontalRule'
      | 'IndentBlock'
      | 'Invisible'
      | 'ListBlock'
      | 'ListContainer'
      | 'ListType'
      | 'MarksBlock'
      | 'Navigation'
      | 'Page'
      | 'PageBreak'
      | 'PageDecorate'
      | 'PageNumber'
      | 'PageNumberBlock'
      | 'PageNumberText'
      | 'Picture'
      | 'PseudoListItem'
      | 'PseudoType'
      | 'Settings'
      | 'Shape'
      | 'StyleEditor'
      | 'StyleParagraph'
      | 'Tab'
      | 'TabBlock'
      | 'Table'
      | 'TableCell'
      | 'TableCellType'
      | 'TableParser'
      | 'TableRow'
      | 'TableRowType'
      | 'TableType'
      | 'Text'
      | 'TextBox'
      | 'TextLineType'
    /** the names of types in the schema, as far as nodes are asked for them */
    readonly documentTypes:
      | 'edit_area'
      | 'page_num'
      | 'settings'
      | 'style_editor'
      | 'text'
      | 'text_box'
    /** what types of marks answer to */
    readonly marks:
      | 'BackgroundColor'
      | 'Color'
      | 'Direction'
      | 'Em'
      | 'EmphasisMarks'
      | 'FontFamily'
      | 'FontSize'
      | 'LetterSpacing'
      | 'LineHeight'
      | 'Link'
      | 'PageField'
      | 'Script'
      | 'Strike'
      | 'Strong'
      | 'Subscript'
      | 'Superscript'
      | 'TextAlign'
      | 'TextDecoration'
      | 'TextDirection'
      | 'TextFrame'
      | 'TextGradient'
      | 'TextIndent'
      | 'TextOutline'
      | 'TextRaise'
      | 'TextShadow'
      | 'Underline'
  }
}
