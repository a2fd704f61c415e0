import type { LayoutGraph, LayoutRule } from './layout-rules.ts'

/**
 * Panels take the whole height, whatever they hold. Other rules write ":has\(…\)" for the parentheses
 * of a path; here they are a group of the expression, and ".*" stands for all that follows ":has".
 */
const fullHeightPanels: readonly LayoutRule[] = [
  {
    filter: /^window\.(page-list-app|modal|app) => panel\.(overview|content)\[\d+\]:has(.*)$/,
    styles: { 'layout-height': '100%' },
  },
  {
    filter: /^tab-body => panel\.(overview|content)\[\d+\]:has(.*)$/,
    styles: { 'layout-height': '100%' },
  },
]

/**
 * Paddings, margins and heights of the kit's containers by where they stand. Of several rules that fit,
 * the one that names more ancestors wins, else the later one (`LayoutManager` applies them).
 */
export const DEFAULT_GRAPH: LayoutGraph = {
  'tree.navigation': [
    { filter: /^tree\.navigation/, styles: { 'layout-padding': '8px 0 6px 12px' } },
  ],
  'tree.selector': [{ filter: /^tree\.selector/, styles: { 'layout-padding': '7px' } }],
  'module-list.panel': [
    {
      filter: /^module-list\.panel/,
      styles: { 'layout-padding': '16px 12px 6px 12px' },
      props: { 'pass-through': true },
    },
  ],
  'module-list.toolbar': [
    {
      filter: /^module-list\.toolbar/,
      styles: {
        'layout-padding-top': '16px',
        'layout-padding-right': '12px',
        'layout-padding-bottom': '6px',
        'layout-padding-left': '12px',
      },
      props: { 'pass-through': true },
    },
  ],
  fieldset: [
    { filter: /^fieldset/, styles: { 'layout-padding': '8px 0 0 0' } },
    { filter: /^fieldset\[0\]/, styles: { 'layout-padding': '0 0 0 0' } },
  ],
  'fieldset-body': [
    { filter: /^fieldset => fieldset-body/, styles: { 'layout-padding': '8px 0 0 0' } },
    {
      filter: /^form => fieldset => fieldset-body/,
      styles: { 'layout-padding': '8px 8px 8px 8px' },
    },
  ],
  form: [
    {
      filter: /^fieldset => fieldset-body => form/,
      styles: { 'layout-padding': '0px 8px 8px 8px' },
    },
    { filter: /^tab-body => content => form/, styles: { 'layout-padding': '0 8px 0 8px' } },
    { filter: /^tab-body => form/, styles: { 'layout-padding': '8px 8px 0 8px' } },
    {
      filter: /^tab-body => content => form\[\d+\]:has\(fieldset\)/,
      styles: { 'layout-padding': '0' },
    },
    {
      filter: /^tab-body => form\[\d+\]:has\(fieldset\)/,
      styles: { 'layout-padding': '8px 0px 0 0px' },
    },
    // Matches no path. It keeps its place because graphs of applications merge by position.
    {
      filter: /^tab-body => panel\.content => panel-body => => form\[\d+\]:has\(\)/,
      styles: { 'layout-padding': '0 8px 0 8px' },
    },
    {
      filter: /^tab-body => panel\.content => panel-body => content => form\[\d+\]:has\(\)/,
      styles: { 'layout-padding': '0 8px 0 8px' },
    },
  ],
  'alert-bar': [
    { filter: /^tab-body => content => alert-bar/, styles: { 'layout-padding': '0 0 8px 0' } },
    {
      filter: /^panel\.content => panel-body => content => alert-bar/,
      styles: { 'layout-padding': '0 0 8px 0' },
    },
    {
      filter: /^panel\.content => panel-body => toolbar-content => alert-bar/,
      styles: { 'layout-padding': '0 0 8px 0' },
    },
  ],
  content: [
    {
      filter: /^tab-body => content/,
      styles: { 'layout-padding': '8px 0 0 0', 'layout-height': '100%' },
    },
    {
      filter: /^tab-body => panel\.content => panel-body => content/,
      styles: { 'layout-padding': '8px 0 0 0', 'layout-height': '100%' },
    },
    { filter: /^panel\.content => panel-body => content/, styles: { 'layout-height': '100%' } },
  ],
  'panel-body': [
    {
      filter:
        /^window\.(modal|app) => tabs\.(content|overview) => tab-body => panel\.content => panel-body/,
      styles: {
        'layout-padding': 'var(--panel-in-tabs-padding-top) 20px 6px 20px',
        'layout-height': '100%',
      },
    },
    {
      filter:
        /^window\.page-list-app => tabs\.overview => tab-body => panel\.content => panel-body/,
      styles: {
        'layout-padding': 'var(--panel-in-tabs-padding-top) 20px 6px 20px',
        'layout-height': '100%',
      },
    },
    {
      filter: /^window\.page-list-app => tabs\.content => tab-body => panel\.content => panel-body/,
      styles: {
        'layout-padding': 'var(--panel-in-tabs-padding-top) 16px 6px 16px',
        'layout-height': '100%',
      },
    },
    {
      filter: /^tabs\.(content|overview) => tab-body => panel\.content => panel-body/,
      styles: { 'layout-padding': 'var(--panel-in-tabs-padding-top) 0 0 0' },
    },
    {
      filter: /^window\.page-list-app => panel\.overview => panel-body/,
      styles: { 'layout-padding': '16px 20px 16px 20px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.page-list-app => panel\.content => panel-body/,
      styles: { 'layout-padding': '16px 16px 6px 16px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.(modal|app) => panel\.content => panel-body/,
      styles: { 'layout-padding': '16px 20px 6px 20px', 'layout-margin': '0 0 0 0' },
    },
  ],
  'panel-fbar': [
    {
      filter:
        /^window\.page-list-app => tabs\.(content|overview) => tab-body => panel\.content => panel-fbar/,
      styles: { 'layout-margin': '0 16px' },
      breakpoint: { greaterAndEqThan: 'xs' },
    },
    {
      filter: /^window\.page-list-app => panel\.content => panel-fbar/,
      styles: { 'layout-margin': '0 16px' },
      breakpoint: { greaterAndEqThan: 'xs' },
    },
  ],
  'wizard-step-container': [
    {
      filter: /^wizard\.basic => wizard-step-container/,
      styles: { 'layout-padding': '24px 40px 0 40px', 'layout-height': '100%' },
      breakpoint: { greaterAndEqThan: 'xs' },
    },
    {
      filter: /^wizard\.basic => wizard-step-container/,
      styles: { 'layout-padding': '16px 20px 0 20px', 'layout-height': '100%' },
      breakpoint: { lessAndEqThan: 'xxs' },
    },
  ],
  'tab-tbar': [
    {
      filter: /^window\.(page-list-app|modal|app) => tabs\.overview => tab-tbar/,
      styles: { 'layout-padding': '16px 20px 0 20px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.page-list-app => tabs\.content => tab-tbar/,
      styles: { 'layout-padding': '16px 16px 0 16px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.(modal|app) => tabs\.content => tab-tbar/,
      styles: { 'layout-padding': '16px 20px 0 20px', 'layout-margin': '0 0 0 0' },
    },
  ],
  'tab-body': [
    {
      filter: /^window\.(page-list-app|modal|app) => tabs\.overview => tab-body/,
      styles: { 'layout-padding': '4px 20px 6px 20px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.page-list-app => tabs\.content => tab-body/,
      styles: { 'layout-padding': '4px 16px 6px 16px', 'layout-margin': '0 0 0 0' },
    },
    {
      filter: /^window\.(modal|app) => tabs\.content => tab-body/,
      styles: { 'layout-padding': '4px 20px 6px 20px', 'layout-margin': '0 0 0 0' },
    },
    // A panel brings its own paddings, in whatever window the tabs stand.
    {
      filter: /^tabs\.content => tab-body\[\d+\]:has\(panel\.content\)/,
      styles: { 'layout-padding': '4px 0 0 0', 'layout-margin': '0 0 0 0' },
      priority: 2,
    },
  ],
  'tab-fbar': [
    {
      filter: /^window\.page-list-app => tabs\.overview => tab-fbar/,
      styles: { 'layout-margin': '0 20px' },
      breakpoint: { greaterAndEqThan: 'xs' },
    },
    {
      filter: /^window\.page-list-app => tabs\.content => tab-fbar/,
      styles: { 'layout-margin': '0 16px' },
      breakpoint: { greaterAndEqThan: 'xs' },
    },
  ],
  commons: fullHeightPanels,
}

/** A smaller graph for applications that choose it. The kit itself never installs it. */
export const C2_GRAPH: LayoutGraph = {
  'panel-body': [],
  content: [
    {
      filter: /^panel\.content => panel-body => content/,
      styles: { 'layout-height': '100%', 'layout-padding': '12px 24px' },
    },
  ],
  'toolbar-content': [
    {
      filter: /^window\.modal => panel\.content => panel-body => toolbar-content/,
      styles: { 'layout-padding': '12px 24px' },
    },
  ],
  commons: fullHeightPanels,
}
