const files = import.meta.glob<string>(['../../python/cas/**/*.py', '!**/tests/**'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

/** The algebra package as a JSON record of file names and texts. It is large, so only who needs it loads this module. */
export default JSON.stringify(
  Object.fromEntries(
    Object.entries(files).map(([path, text]) => [path.slice(path.lastIndexOf('/') + 1), text]),
  ),
)
