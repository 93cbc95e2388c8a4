const isLoadOptions = (node) => (node.type === 'AssignmentPattern' ? node.left : node).name === 'loadOptions'

/** A function with a parameter `loadOptions` passes it to every operation: one without it would show toasts during a background refresh. */
const passOnLoadOptions = {
  create(context) {
    const functions = []
    const enter = (node) => void functions.push(node.params.some(isLoadOptions))
    const leave = () => void functions.pop()
    return {
      FunctionDeclaration: enter,
      FunctionExpression: enter,
      ArrowFunctionExpression: enter,
      'FunctionDeclaration:exit': leave,
      'FunctionExpression:exit': leave,
      'ArrowFunctionExpression:exit': leave,
      CallExpression(node) {
        const { callee } = node
        const isOperation = callee.type === 'MemberExpression' && callee.object.name?.endsWith('Api')
        if (isOperation && functions.includes(true) && node.arguments.length < 2)
          context.report({ node, message: 'Pass `loadOptions` on, as the second argument.' })
      },
    }
  },
}

/**
 * The folders of src/components, lowest first. A folder may import those before it, so that no circle arises.
 * A new folder goes behind all that it imports.
 */
const componentFolders = [
  'overlay',
  'page',
  'card',
  'countdown',
  'form',
  'list',
  'order',
  'address',
  'auction',
  'person',
  'search',
  'offer',
  'cabinet',
  'captcha',
  'photo',
  'preference',
  'cardEditor',
  'chart',
  'group',
  'orderDetail',
  'warehouse',
  'chat',
  'notice',
  'chatList',
  'exchange',
  'payment',
  'photoSearch',
  'post',
  'poster',
  'priceSearch',
  'shop',
  'update',
  'wallet',
]

const componentFolder = (path) => /(?:^@|\/src)\/components\/([^/]+)\//.exec(path)?.[1]

const componentOrder = {
  create(context) {
    const importer = componentFolder(context.filename.replaceAll('\\', '/'))
    if (!importer) return {}
    const place = componentFolders.indexOf(importer)
    const look = ({ source }) => {
      const imported = source && componentFolder(String(source.value))
      if (!imported || imported === importer) return
      const importedPlace = componentFolders.indexOf(imported)
      if (place < 0 || importedPlace < 0 || importedPlace > place)
        context.report({
          node: source,
          message: `components/${importer} may not import components/${imported}: see the order in scripts/lintRules.mjs.`,
        })
    }
    return { ImportDeclaration: look, ExportNamedDeclaration: look, ExportAllDeclaration: look, ImportExpression: look }
  },
}

export default { meta: { name: 'house' }, rules: { 'pass-on-load-options': passOnLoadOptions, 'component-order': componentOrder } }
