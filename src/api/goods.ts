/** The mall's goods: lists, details, the catalogue and the user's favourites. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import { productListRequest } from './productListRequest'
import { path, type Amount, type SortOrder } from './values'

export interface ProductCard {
  id: Id
  prodName: string
  /** May be empty. */
  pic: string
  price: Amount
  /** The original price. */
  oriPrice?: Amount
  /** Points that the buyer earns. */
  refPoints?: number
  soldNum?: number
  /** Number of users who have the product among their favourites. */
  follow?: number
  shopId?: Id
  /** Cloud warehouse only; 0 is out of stock. */
  totalStocks?: number
}

/** A stock-keeping unit. */
export interface Sku {
  id: Id
  /** The product's id. Only set in the menus of takeout and life services. */
  prodId?: Id
  /** One "property id:value id;" per specification, in the order of `skuTree`. */
  properties: string
  skuName: string
  prodName?: string
  price: Amount
  oriPrice?: Amount
  pic: string
  actualStocks: number
  /** The shop's id. Only set in the details of agency goods. */
  storeId?: Id
}

export interface SkuValue {
  id: Id
  name: string
}

export interface SkuSpecification extends SkuValue {
  children: SkuValue[]
}

export interface ProductDetail {
  id: Id
  prodName: string
  pic: string
  /** Picture and video URLs, separated by commas. */
  imgs: string
  /** HTML. */
  content?: string
  price: Amount
  oriPrice?: Amount
  soldNum?: number
  /** A notice to the buyer. */
  commonInfo?: string
  /** Whether the product is one of the user's favourites. */
  favorite?: boolean | number
  shopId: Id
  shopName: string
  shopLogo: string
  categoryId?: Id
  skuList: Sku[]
  skuTree: SkuSpecification[]
}

export interface ProductFilter {
  keywords?: string
  categoryId?: Id
  brandId?: Id
  shopId?: Id
  price?: SortOrder | null
  soldNum?: SortOrder | null
  points?: SortOrder
  pointNum?: number
  /** Minimum and maximum price: "0,200". */
  priceRange?: string
  tag?: Id
}

export interface ProductCategory {
  categoryId: Id
  categoryName: string
  parentId?: Id
  image?: string
  children?: ProductCategory[]
}

export interface Brand {
  id: Id
  brandName: string
}

export interface ProductCatalog {
  category: ProductCategory[]
  brands: Brand[]
}

export const listProducts = (filter: ProductFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<ProductCard>>>(productListRequest(filter, pageNum, pageSize))

export const getProductDetail = (prodId: Id) => request<ApiResponse<ProductDetail>>({ url: path`/product/${prodId}` })

export const getProductCatalog = () => request<ApiResponse<ProductCatalog>>({ url: '/product/cache', headers: { isToken: false } })

/**
 * With a `shopId`, toggles one product as a favourite. Without it, `prodId` may hold several ids, separated by commas: they are
 * added to the favourites if `ignore` is set, otherwise removed.
 */
export const favouriteProduct = (goods: { prodId: Id; shopId?: Id; ignore?: 1 }) =>
  request<ApiResponse>({ url: '/product/favourite', method: 'POST', data: goods })

export interface FavouriteFilter {
  prodName?: string
  time?: Id
  categoryId?: Id
  status?: Id
}

/** `id` opens the product's page, `prodId` identifies the favourite. */
export interface FavouriteProduct extends ProductCard {
  prodId: Id
  categoryId?: Id
  /** 3: off the shelf. */
  status?: Id
}

export const listFavouriteProducts = (filter: FavouriteFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<FavouriteProduct>>({
    url: path`/product/favourite/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })
