import type { ViewTransforms } from '#office/editing/transforms/view-transforms.ts'
import type { CommentJson } from '#office/model/comments/comment.ts'
import type { CommentStore } from '#office/model/comments/comment-store.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import type { Schema } from '#office/model/schema/schema.ts'
import type { PluginConfigs } from '../plugin-host/plugin-configs.ts'
import type { PluginSpec } from '../plugin-host/plugin-spec.ts'

/** What a view is for. It is also what its document is drawn for (`DrawPlugin.getDrawTarget`): plugins draw less for viewers. */
export type ViewMode = 'editor' | 'viewer'

export interface UserInfo {
  /** 0: nobody in particular */
  readonly id: number
  readonly name?: string
}

export interface Viewport {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** Callbacks of whoever made the view. */
export interface ViewHook {
  // Apps find these four on every view. The engine itself calls none of them.
  readonly render: object
  readonly redraw: object
  readonly change: object
  readonly event: object
  /**
   * Told by each redraw what became of the children of a redrawn node: −1 removed, 0 kept, 1 drawn anew.
   * The last argument is the index that the child had before, −1 for one that is gone or new.
   */
  readonly slidePreview?: (
    change: -1 | 0 | 1,
    element: Element | null,
    node: Node,
    pos: number,
    oldIndex: number,
  ) => void
}

export interface VideoControllerConfig {
  video_container_wrapper?: HTMLElement
  orli_token?: unknown
  [key: string]: unknown
}

export interface ViewOptions {
  /** of the document when absent; one of the two has to be there */
  readonly schema?: Schema
  /** an empty document when absent */
  readonly doc?: RootNode
  readonly comments?: CommentStore | readonly CommentJson[]
  /** "editor" when absent */
  readonly mode?: ViewMode
  /** A view that only shows its document does without, and needn't load the code of changes. */
  readonly transforms?: ViewTransforms
  readonly userInfo?: UserInfo
  readonly locale?: string
  readonly hook?: Partial<ViewHook>
  /** has every changed textblock drawn anew, so that its lines are broken again */
  readonly enableBreakLineHook?: boolean
  /** the element that takes the view in, or a function that puts it into the page */
  readonly place?: Element | ((wrapper: HTMLElement) => void)
  readonly plugins?: readonly PluginSpec[]
  readonly pluginConfigs?: PluginConfigs
  readonly getViewport?: () => Viewport
  /** gives a text in the reader's language, by what `ViewSettings.translate` was asked for */
  readonly translate?: (namespace?: string, key?: string, text?: string) => string
  /** made with the view of a presentation, of the config and the token below */
  readonly video_controller_class?: new (
    config: VideoControllerConfig,
  ) => object
  readonly video_controller_config?: VideoControllerConfig
  readonly orli_token?: unknown
}

export function transformsOf({ transforms }: ViewOptions): ViewTransforms {
  if (transforms) return transforms
  throw new Error('The view only shows its document: its options have no `transforms`.')
}
