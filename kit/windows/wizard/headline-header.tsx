import { WindowHeader } from '../frame/window-header.tsx'

/** What the title bar of a window with a wizard reads */
interface HeadlineHost {
  readonly id: string
  readonly inFitBreakpoint: boolean
  readonly headerProps: object
  readonly subTitleOpacity: number
  readonly headerTitleWidth: number
  readonly reachYStart: boolean
  readonly reachYEnd: boolean
  subTitleText(isBelow: boolean): string
  headerListeners(): object
}

/** The title bar with the headline of the wizard's page beside the title, or below it on small screens */
export function renderHeadlineHeader(window: HeadlineHost, headerCls = '') {
  const isBelow = window.inFitBreakpoint
  const text = window.subTitleText(isBelow)
  const style = { opacity: window.subTitleOpacity }
  const subTitle = () =>
    isBelow ? undefined : (
      <div id={`${window.id}-subtitle`} class="sub-wrapper" style={style}>
        {text}
      </div>
    )
  const reached = { 'reach-y-start': window.reachYStart, 'reach-y-end': window.reachYEnd }
  return (
    <div>
      <WindowHeader
        ref="header"
        {...window.headerProps}
        {...window.headerListeners()}
        isModalized
        isWizard
        darkTheme
        showAppIcon={false}
        class={[headerCls, reached]}
      >
        {{ 'sub-title': subTitle }}
      </WindowHeader>
      {isBelow ? (
        <div class="headline-transform" style={style}>
          <div class="headline-text" style={{ width: `${window.headerTitleWidth}px` }}>
            {text}
          </div>
        </div>
      ) : undefined}
    </div>
  )
}
