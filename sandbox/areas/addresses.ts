import { userApi, type ShippingAddress } from '@/serve/user'
import { requireUser } from '../accounts'
import { addresses, addressesOf, defaultAddressOf, findAddress, isComplete, readableAddress } from '../addresses'
import { answer, fail, nextId } from '../answer'

function keepOneDefault(userId: number, chosen: ShippingAddress) {
  if (chosen.defaultFlag !== 1) return
  for (const address of addressesOf(userId)) if (address !== chosen) address.defaultFlag = 0
}

answer(userApi.getAddressList, (asked) => addressesOf(requireUser(asked).userId))
answer(userApi.getDefaultAddress, (asked) => defaultAddressOf(requireUser(asked).userId) ?? null)
answer(userApi.getAddressDetail, (asked) => readableAddress(requireUser(asked).userId, asked.params.addressId))
answer(userApi.addAddress, (asked) => {
  const { userId } = requireUser(asked)
  const address = { ...asked.data, addressId: nextId() }
  addressesOf(userId).push(address)
  keepOneDefault(userId, address)
  return address
})
answer(userApi.updateAddress, (asked) => {
  const { userId } = requireUser(asked)
  const { isResolve: _, ...changes } = asked.data
  const address = findAddress(userId, changes.addressId)
  if (!isComplete(changes)) fail(500, '请完善省市区信息')
  Object.assign(address, changes, { addressId: address.addressId })
  keepOneDefault(userId, address)
})
answer(userApi.deleteAddress, (asked) => {
  const { userId } = requireUser(asked)
  const address = findAddress(userId, asked.params.addressId)
  addresses.set(
    userId,
    addressesOf(userId).filter((other) => other !== address),
  )
})
