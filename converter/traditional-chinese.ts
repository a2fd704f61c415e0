/** Languages that write Chinese in its older, fuller letters */
export const traditionalChinese = /^zh-(?:TW|HK|MO|Hant)/i
