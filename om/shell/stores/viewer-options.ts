import type { Component } from 'vue'
import type { ItemType } from '../types/item-type.ts'
import type { TypeConfig } from './type-config.ts'

/** Ways of closing the viewer that a host can take away. */
export interface ClosePrevention {
  /** holds for every way that isn't named */
  readonly default?: boolean | null
  readonly clickBackground?: boolean | null
  readonly hotkey?: boolean | null
  readonly closeButton?: boolean | null
}

export interface HighlightStyle {
  readonly color?: string
  readonly class?: string
}

/** Styles by kind: "default", "media", or a kind of the host's own. */
export interface HighlightSettings {
  /** draws highlights anew whenever the pointer enters the viewer */
  readonly redrawOnHover?: boolean
  readonly [kind: string]: HighlightStyle | boolean | undefined
}

export interface FileTypeIconOptions {
  /** the icon stands beside a failure; a host may draw another one then */
  readonly isPreviewFailed?: boolean
}

/** Gives an icon's address, or nothing to leave the choice to the viewer. */
export type FileTypeIconFunction = (
  extension: string,
  size: number,
  options: FileTypeIconOptions,
) => string | null | undefined

/** What a host can set when it makes a viewer. */
export interface ViewerOptions {
  readonly rootEl: HTMLElement
  /** further icons by name; one of the viewer's own names replaces that icon */
  readonly icons?: Readonly<Record<string, Component>>
  /** applied to every address that the host gives */
  readonly urlAdapter?: ((url: string) => string) | null
  readonly getFileTypeIconUrl?: FileTypeIconFunction | null
  /** items prepared ahead in each direction */
  readonly preloadCount?: number | null
  readonly preventClose?: boolean | ClosePrevention | null
  /** older form of `preventClose`: whether a click on the background closes the viewer */
  readonly autoClose?: boolean | null
  readonly hideHeader?: boolean | null
  /** px above the content */
  readonly extraTop?: number | null
  readonly highlight?: HighlightSettings | null
  /** types by lower-case extension, before the viewer's own */
  readonly typesMap?: Readonly<Record<string, ItemType>> | null
  /** settings of the types that `types` doesn't name */
  readonly defaultType?: TypeConfig | null
  readonly types?: Readonly<Partial<Record<ItemType, TypeConfig | null>>> | null
}
