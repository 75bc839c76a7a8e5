/**
 * Holds the version as a plain string for other modules to import.
 */
export const VERSION = '1.13.4'
