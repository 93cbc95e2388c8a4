const isLoadOptions = (node) => (node.type === 'AssignmentPattern' ? node.left : node).name === 'loadOptions'

/**
 * Functions with a parameter `loadOptions` must pass it to every operation. Otherwise an operation would show toasts during a
 * background refresh.
 */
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
 * The folders of src/components in the order of their imports: a folder may import only folders before it, which prevents circular
 * imports. Insert a new folder after all folders that it imports.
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
    const check = ({ source }) => {
      const imported = source && componentFolder(String(source.value))
      if (!imported || imported === importer) return
      const importedPlace = componentFolders.indexOf(imported)
      if (place < 0 || importedPlace < 0 || importedPlace > place)
        context.report({
          node: source,
          message: `components/${importer} may not import components/${imported}: see the order in scripts/lintRules.mjs.`,
        })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check, ImportExpression: check }
  },
}

export default { meta: { name: 'project' }, rules: { 'pass-on-load-options': passOnLoadOptions, 'component-order': componentOrder } }
