interface ScrollButtonsProps {
  readonly canScrollLeft: boolean
  readonly canScrollRight: boolean
  readonly scrollPage: (direction: 1 | -1) => void
}

/** They scroll the strip of tabs by a page. */
export const TabScrollButtons = ({
  canScrollLeft,
  canScrollRight,
  scrollPage,
}: ScrollButtonsProps) => (
  <>
    {renderButton('left', canScrollLeft, () => scrollPage(-1))}
    {renderButton('right', canScrollRight, () => scrollPage(1))}
  </>
)

const renderButton = (side: 'left' | 'right', isEnabled: boolean, scroll: () => void) => (
  // biome-ignore lint/a11y/noAriaHiddenOnFocusable: only the mouse needs it, as keys and screen readers reach every tab
  <button
    type="button"
    class={['orli-o-sh-tab-scroll', 'orli-sh-editor-comp', side]}
    orli-id={`icon-button-scroll-${side}-button`}
    tabindex={-1}
    aria-hidden="true"
    disabled={!isEnabled}
    onClick={scroll}
  />
)
