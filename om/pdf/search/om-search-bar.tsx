import { debounce } from 'es-toolkit'
import { defineComponent, onBeforeUnmount, shallowRef } from 'vue'
import { Input } from '#kit/controls/text-field/text-field.tsx'
import { isEnter, isEsc } from '#kit/core/dom/keys.ts'
import { OMIconButton } from '#om/shell/components/icon-button.tsx'
import { PanelClass } from '#om/shell/panel-class.ts'
import { i18nText } from '#om/strings/lookup.ts'
import './om-search-bar.css'

/** ms after the last key */
const typingPause = 500

export const OMSearchBar = defineComponent({
  name: 'OMSearchBar',
  props: {
    /** the selected match, from 1; both are -1 while nothing has been searched for */
    current: { type: Number, default: -1 },
    total: { type: Number, default: -1 },
  },
  emits: {
    search: (_text: string) => true,
    searchPrev: () => true,
    searchNext: () => true,
    searchClose: () => true,
  },
  setup(props, { emit, expose }) {
    const input = shallowRef<InstanceType<typeof Input> | null>(null)
    const text = shallowRef('')
    expose({ focus: () => input.value?.setFocus() })

    const searchSoon = debounce(() => emit('search', text.value), typingPause)
    onBeforeUnmount(() => searchSoon.cancel())
    const onInput = (newText: string): void => {
      text.value = newText
      searchSoon()
    }
    // The search that the last keys have asked for would come on top and skip a match.
    const searchNow = (): void => {
      searchSoon.cancel()
      emit('search', text.value)
    }
    const close = (): void => {
      searchSoon.cancel()
      emit('searchClose')
    }
    const onKeydown = (event: KeyboardEvent): void => {
      // The viewer goes to the next match by it.
      const isViewerKey = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'g'
      if (!isViewerKey) event.stopPropagation()
      if (event.isComposing) return
      if (isEsc(event)) close()
      else if (isEnter(event)) searchNow()
    }

    const count = (): string =>
      props.current >= 0 && props.total >= 0
        ? i18nText('toolbar', 'search_result', props.current, props.total)
        : ''
    const cannotMove = (): boolean =>
      props.current < 1 || props.total < 1 || (props.current === 1 && props.total === 1)

    return () => (
      // biome-ignore lint/a11y/noStaticElementInteractions: keeps the keys of the controls inside
      <div class={['search-bar', PanelClass.SEARCH_PANEL]} onKeydown={onKeydown}>
        <Input
          ref={input}
          class="input-wrapper"
          orliId="search-input"
          placeholder={i18nText('toolbar', 'search_placeholder')}
          inputAttrs={{ 'aria-label': i18nText('toolbar', 'search_placeholder') }}
          modelValue={text.value}
          {...{ 'onUpdate:modelValue': onInput }}
        >
          {{
            suffix: () => (
              <div class="search-count" role="status">
                {count()}
              </div>
            ),
          }}
        </Input>
        {/* No texts name these buttons. The signs say where in the file the match is, whichever way the icons point. */}
        <OMIconButton
          class="search-button"
          icon="icn-search-prev"
          aria-label="↑"
          disabled={cannotMove()}
          onClick={() => emit('searchPrev')}
        />
        <OMIconButton
          class="search-button"
          icon="icn-search-next"
          aria-label="↓"
          disabled={cannotMove()}
          onClick={() => emit('searchNext')}
        />
        <div class="search-separator" />
        <OMIconButton
          class="search-button"
          icon="icn-search-close"
          aria-label="Esc"
          onClick={close}
        />
      </div>
    )
  },
})
