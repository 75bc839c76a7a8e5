/** The tabs, in the order of their strip. */
export const TAB_NAMES = { taylor: 'Taylor', series: 'Series', cat: 'Catálogo' }
