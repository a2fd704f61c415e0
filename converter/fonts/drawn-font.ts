export { drawnFont, fontLike, isStandIn } from '#common/fonts/drawn-font.ts'
