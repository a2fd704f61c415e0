/*
 * Adds the node kinds of presentations to the interfaces `KindTypes` and `Kinds` of the schema
 * model by declaration merging. It holds nothing but types, so it has no effect at run time. The
 * type imports also make it a module, and only in a module does `declare module` extend the other
 * one instead of declaring a new one.
 */
import type { ContentContainerType } from './nodes/content-containers.ts'
import type { PageNumberType } from './nodes/fields.ts'
import type { FloatingObjectType } from './nodes/floating-object.ts'
import type { AbstractShapeType } from './nodes/shapes.ts'
import type { HidableTextBlockType } from './nodes/text-blocks.ts'
import type { VideoType } from './nodes/video.ts'

/**
 * Combined with `HolderLevel` in `holders` below. The template type multiplies out: five kinds
 * times three levels or none makes 20 names, from "TitleHolder" to "DateTimeSlideHolder". A new
 * member here therefore adds four names at once.
 */
type HolderKind = 'Title' | 'SubTitle' | 'Body' | 'PageNum' | 'DateTime'
type HolderLevel = 'Master' | 'Layout' | 'Slide'

declare module '#office/model/schema/kinds.ts' {
  // Ties the name of a kind to the type class behind it. Kinds that are listed in `Kinds` alone
  // have no such class here.
  interface KindTypes {
    readonly AbstractShape: AbstractShapeType
    readonly ContentContainer: ContentContainerType
    readonly FloatingObject: FloatingObjectType
    readonly HidableTextBlock: HidableTextBlockType
    readonly PageNumText: PageNumberType
    readonly Video: VideoType
  }

  interface Kinds {
    /**
     * Merged interfaces can't declare one property with different types, so each group of names
     * needs a property name that no other declaration of `Kinds` uses.
     */
    readonly slides:
      | 'AbstractImage'
      | 'AbstractSlide'
      | 'AbstractSlideContainer'
      | 'AbstractTextBlock'
      | 'Background'
      | 'Box'
      | 'Chart'
      | 'ChartBox'
      | 'DateTimeText'
      | 'DefaultTextWrapper'
      | 'Holder'
      | 'HolderParagraph'
      | 'HolderShape'
      | 'HolderTextBlock'
      | 'Image'
      | 'ImageBox'
      | 'Layout'
      | 'LayoutBackground'
      | 'LayoutContainer'
      | 'LayoutContentContainer'
      | 'LayoutHolder'
      | 'LayoutHolderShape'
      | 'LayoutHolderTextBlock'
      | 'Line'
      | 'LineBox'
      | 'Master'
      | 'MasterBackground'
      | 'MasterContainer'
      | 'MasterContentContainer'
      | 'MasterHolder'
      | 'MasterHolderShape'
      | 'MasterHolderTextBlock'
      | 'MasterModeHolder'
      | 'Note'
      | 'ObjectGroup'
      | 'Presentation'
      | 'PresentationParagraph'
      | 'PresentationSettings'
      | 'ShapeBox'
      | 'ShapeTextBlock'
      | 'SimpleTextBlock'
      | 'SimpleTextBox'
      | 'Slide'
      | 'SlideBackground'
      | 'SlideContainer'
      | 'SlideContentContainer'
      | 'SlideHolder'
      | 'SlideHolderShape'
      | 'SlideHolderTextBlock'
      | 'SvgElement'
      | 'TableBlock'
      | 'TableBox'
      | 'TextBlock'
      | 'TextShape'
      | 'VideoBox'
      | 'WithTextBox'
    /** placeholders: "TitleHolder" is a title anywhere, "TitleMasterHolder" that of a master */
    readonly holders: `${HolderKind}${HolderLevel | ''}Holder`
    /** names of node types in the schema; those above are declared by the classes of the types */
    readonly slideTypes:
      | 'holder_paragraph'
      | 'image'
      | 'master'
      | 'master_container'
      | 'note'
      | 'object_group'
      | 'slide'
      | 'slide_container'
  }
}
