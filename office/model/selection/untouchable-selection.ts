import type { MixinBase } from '../mixins/mixin-base.ts'
import type { MultiSelectionBase } from './multi-selection-base.ts'

/**
 * For what can be selected, but neither copied nor typed over: page numbers, for example, and the text in empty
 * placeholders.
 */
export function UntouchableMixin<B extends MixinBase<MultiSelectionBase>>(Base: B) {
  abstract class Untouchable extends Base {
    override get copyable(): boolean {
      return false
    }

    override get pastable(): boolean {
      return false
    }

    override get typable(): boolean {
      return false
    }

    override get spellCheckable(): boolean {
      return false
    }
  }
  return Untouchable
}
